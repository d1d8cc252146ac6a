/** For a panel's `close-auto-focus`. The focus stays where it is if it has already moved to another control. */
export function returnFocusTo(element: Element | null, closing: Event) {
  const focused = document.activeElement
  const hasMovedOn = focused !== document.body && !(closing.target as Element).contains(focused)
  if (hasMovedOn || !(element instanceof HTMLElement) || !element.isConnected) return
  closing.preventDefault()
  element.focus({ preventScroll: true })
}
