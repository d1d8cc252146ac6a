import { translate } from '../i18n/i18n'

let holder: HTMLInputElement | undefined
let before: Element | null = null

/**
 * Focuses a hidden field that collects typed text until a dialog's real field is mounted. It also opens
 * the phone's keyboard, which is only possible during a user action.
 */
export function holdTyping() {
  before = document.activeElement
  holder?.remove()
  holder = document.createElement('input')
  holder.className = 'sr-only fixed top-0'
  holder.tabIndex = -1
  holder.autocomplete = 'off'
  holder.ariaLabel = translate('search-conversations')
  document.body.append(holder)
  holder.focus({ preventScroll: true })
}

/** Continues in a modal dialog, which leaves nothing else focusable. */
export function keepTypingIn(dialog: Element) {
  if (!holder) return
  dialog.append(holder)
  holder.focus()
}

/** Returns the collected text for the real field. */
export function takeTyping(): string {
  const text = holder?.value ?? ''
  holder?.remove()
  holder = undefined
  return text
}

/** Returns the focus to the earlier element, unless it has moved on. */
export function returnFocus(dialog: Element) {
  const { activeElement, body } = document
  if (activeElement !== body && !dialog.contains(activeElement)) return
  if (before instanceof HTMLElement) before.focus({ preventScroll: true })
}
