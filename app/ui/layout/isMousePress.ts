/**
 * Whether a `pointerdown` or `mousedown` comes from a mouse or a finger. Screen readers, voice and switch control
 * send the same events, but focus the control first.
 */
export function isMousePress({ target }: Event) {
  const focused = document.activeElement
  return !(focused?.matches('a, button') && focused.contains(target as Node))
}
