/**
 * Keys pressed while an input method composes a word belong to the input method: its Enter must not
 * send a form, its Escape must not close a dialog.
 */
export function ignoreComposition(event: KeyboardEvent) {
  // Safari reports the Enter that ends a composition as 229, after the composition is over.
  if (!event.isComposing && event.keyCode !== 229) return
  event.stopImmediatePropagation()
  if (event.key === 'Enter') event.preventDefault()
}
