let holder: HTMLInputElement | undefined
let before: Element | null = null

/**
 * Whoever opens a dialog to write in it writes on at once. Until its field is there, one out of sight takes what is
 * typed; it also keeps a phone's keyboard open, which may only come with a press.
 */
export function holdTyping() {
  before = document.activeElement
  holder?.remove()
  holder = document.createElement('input')
  holder.className = 'sr-only fixed top-0'
  holder.tabIndex = -1
  holder.autocomplete = 'off'
  document.body.append(holder)
  holder.focus({ preventScroll: true })
}

/** What was typed so far, for the real field. */
export function takeTyping(): string {
  const text = holder?.value ?? ''
  holder?.remove()
  holder = undefined
  return text
}

/** To where the person was before, unless they are elsewhere by now. */
export function returnFocus(dialog: Element) {
  const { activeElement, body } = document
  if (activeElement !== body && !dialog.contains(activeElement)) return
  if (before instanceof HTMLElement) before.focus({ preventScroll: true })
}
