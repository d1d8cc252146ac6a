import { ignoreComposition } from '../field/ignoreComposition'

const NOT_THE_PAGE = '[data-sonner-toaster], [data-coach-popover], #window-titlebar'

/** Pressing a toast, a coach mark or the window's own buttons is no press on the page beside a dialog. */
function sparePresses(event: Event) {
  if ((event.target as Element | null)?.closest?.(NOT_THE_PAGE)) event.preventDefault()
}

/** What every surface that closes by itself must not take for a wish to close. */
export const surfaceListeners = { onKeydown: ignoreComposition, onInteractOutside: sparePresses }
