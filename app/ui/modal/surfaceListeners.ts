import { ignoreComposition } from '../field/ignoreComposition'

const NOT_THE_PAGE = '[data-sonner-toaster], [data-coach-popover], #window-titlebar'

/** Clicks on toasts, coach marks or window buttons don't close a dialog. */
function sparePresses(event: Event) {
  if ((event.target as Element | null)?.closest?.(NOT_THE_PAGE)) event.preventDefault()
}

/** From the last control to the first one and back, a focus trap moves the focus without scrolling. */
function showFocused({ currentTarget, target, relatedTarget }: FocusEvent) {
  const isInside = (currentTarget as HTMLElement).contains(relatedTarget as Node | null)
  const control = target as HTMLElement
  if (isInside && control.matches(':focus-visible:not(:active)')) control.scrollIntoView({ block: 'nearest' })
}

/** Shared listeners of everything that opens above the page and closes by Escape or a press beside it. */
export const surfaceListeners = {
  onKeydown: ignoreComposition,
  onInteractOutside: sparePresses,
  onFocusin: showFocused,
}
