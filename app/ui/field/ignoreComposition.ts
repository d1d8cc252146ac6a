/**
 * Keys that an input method uses to compose a word don't reach the app: their Enter must not send a form, their
 * Escape must not close a dialog. They have the code 229, in Safari also the one that ends the composition.
 * `isComposing` doesn't tell: phones set it for an Enter that is meant for the form, too.
 */
export function ignoreComposition(event: KeyboardEvent) {
  if (event.keyCode !== 229) return
  event.stopImmediatePropagation()
  if (event.key === 'Enter') event.preventDefault()
}
