import type { StartStep } from '../runtime/StartStep'
import { writesText } from './writesText'

/** Two clicks of a double click are no farther apart, while neighbouring buttons are. */
const DOUBLE_CLICK_PX = 8
/** A key pressed later than this after a letter no longer belongs to the text. */
const TYPING_MS = 1000
const TEXT_FIELD = 'input, textarea, [contenteditable="true"]'

export const ignoreStrayClicks: StartStep = () => {
  passOnLateKeys()
  ignoreDoubleClicks()
  ignoreTypedClicks()
  ignoreHeldKeys()
}

/** A closed panel has the focus until it has faded out, but what is typed meanwhile isn't for it. */
function passOnLateKeys() {
  const passOn = (event: KeyboardEvent) => {
    const focused = document.activeElement as HTMLElement | null
    if (!focused?.closest('[data-dismissable-layer][data-state=closed]')) return
    focused.blur()
    event.stopImmediatePropagation()
    if (!document.body.dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault()
  }
  document.addEventListener('keydown', passOn, { capture: true })
}

/** The second click of a double click isn't for what has moved under the pointer since the first. */
function ignoreDoubleClicks() {
  let first = { control: null as Element | null, x: 0, y: 0 }
  const ignoreStray = (event: MouseEvent) => {
    const { clientX: x, clientY: y, detail, target, type } = event
    const control = target instanceof Element ? target.closest('button, a') : null
    const isSecond = detail > 1 && Math.hypot(x - first.x, y - first.y) < DOUBLE_CLICK_PX
    if (isSecond && control !== first.control) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (type === 'click') {
      first = { control, x, y }
    }
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const)
    document.addEventListener(type, ignoreStray, { capture: true })
}

/**
 * A space or Enter within a text presses and chooses nothing. In a list without a text field, or while one loads, it
 * would choose something or close the list, and the composer would get the rest of the text.
 */
function ignoreTypedClicks() {
  let typedAt = Number.NEGATIVE_INFINITY
  const ignoreTyped = (event: KeyboardEvent) => {
    const { key, target, timeStamp } = event
    const isTyping = timeStamp - typedAt < TYPING_MS
    if (isTyping && /^( |Enter)$/.test(key) && (target as Element).matches('button, a, [role=listbox]')) {
      event.preventDefault()
      event.stopPropagation()
    }
    typedAt = key !== ' ' && writesText(event) ? timeStamp : Number.NEGATIVE_INFINITY
  }
  document.addEventListener('keydown', ignoreTyped, { capture: true })
  document.addEventListener('pointerdown', () => (typedAt = Number.NEGATIVE_INFINITY), { capture: true })
}

/**
 * A key that is held down presses or closes one thing, not also what has the focus next. In a text it repeats, and
 * Space scrolls on.
 */
function ignoreHeldKeys() {
  let pressedOn: EventTarget | null = null
  const ignoreHeld = (event: KeyboardEvent) => {
    const { key, repeat, target } = event
    if (!repeat) pressedOn = target
    const mayRepeat = target === pressedOn && (key === ' ' || (target as Element).matches(TEXT_FIELD))
    if (repeat && (key === 'Escape' || (/^( |Enter)$/.test(key) && !mayRepeat))) {
      event.preventDefault()
      event.stopPropagation()
    }
  }
  document.addEventListener('keydown', ignoreHeld, { capture: true })
}
