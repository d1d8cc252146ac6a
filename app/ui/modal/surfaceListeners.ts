import { ignoreComposition } from '../field/ignoreComposition'

/** Answering a toast or a coach mark is no press beside the dialog under it. */
function spareNotices(event: Event) {
  if ((event.target as Element | null)?.closest?.('[data-sonner-toaster], [data-coach-popover]'))
    event.preventDefault()
}

/** What every surface that closes by itself must not take for a wish to close. */
export const surfaceListeners = { onKeydown: ignoreComposition, onInteractOutside: spareNotices }
