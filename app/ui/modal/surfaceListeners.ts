import { ignoreComposition } from '../field/ignoreComposition'

const NOT_THE_PAGE = '[data-sonner-toaster], [data-coach-popover], #window-titlebar'

/** Clicks on toasts, coach marks or window buttons don't close a dialog. */
function sparePresses(event: Event) {
  if ((event.target as Element | null)?.closest?.(NOT_THE_PAGE)) event.preventDefault()
}

/** Listeners that keep dismissable surfaces from closing by accident. */
export const surfaceListeners = { onKeydown: ignoreComposition, onInteractOutside: sparePresses }
