/** A key combination. Without `code` it is a prefix that is completed by a digit. */
export interface ShortcutChord {
  ctrl: boolean
  alt: boolean
  shift: boolean
  meta: boolean
  code: string | null
}

type ChordEvent = Pick<KeyboardEvent, 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey' | 'code'>

const MODIFIERS = [
  ['Ctrl', 'ctrl'],
  ['Alt', 'alt'],
  ['Shift', 'shift'],
  ['Meta', 'meta'],
] as const

const letters = Array.from({ length: 26 }, (_, index) => `Key${String.fromCharCode(65 + index)}`)
const digits = (prefix: string) => Array.from({ length: 10 }, (_, index) => `${prefix}${index}`)

const FUNCTION_KEYS = Array.from({ length: 12 }, (_, index) => `F${index + 1}`)
const PUNCTUATION = [
  'Minus',
  'Equal',
  'BracketLeft',
  'BracketRight',
  'Backslash',
  'Semicolon',
  'Quote',
  'Backquote',
  'Comma',
  'Period',
  'Slash',
]

const BINDABLE = new Set([
  ...letters,
  ...digits('Digit'),
  ...digits('Numpad'),
  ...FUNCTION_KEYS,
  ...PUNCTUATION,
  ...['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Home', 'End', 'PageUp', 'PageDown'],
  ...['Backspace', 'Delete', 'Insert', 'Space'],
  ...['NumpadAdd', 'NumpadSubtract', 'NumpadMultiply', 'NumpadDivide', 'NumpadDecimal'],
])

/** Keys that type a character when Ctrl and Alt are held on many layouts. */
export const ALTGR_CODES = new Set([...letters, ...digits('Digit'), ...PUNCTUATION])

/** Parses the stored form. Null if it is invalid. */
export function parseChord(text: unknown): ShortcutChord | null {
  if (typeof text !== 'string' || !text) return null
  const chord: ShortcutChord = { ctrl: false, alt: false, shift: false, meta: false, code: null }
  for (const part of text.split('+')) {
    const modifier = MODIFIERS.find(([name]) => name === part)?.[1]
    if (modifier) {
      if (chord[modifier] || chord.code) return null
      chord[modifier] = true
    } else {
      if (chord.code || !BINDABLE.has(part)) return null
      chord.code = part
    }
  }
  return chord
}

export function chordToText(chord: ShortcutChord): string {
  const held = MODIFIERS.filter(([, modifier]) => chord[modifier]).map(([name]) => name)
  return [...held, ...(chord.code ? [chord.code] : [])].join('+')
}

export const chordFromEvent = (event: ChordEvent): ShortcutChord => ({
  ctrl: event.ctrlKey,
  alt: event.altKey,
  shift: event.shiftKey,
  meta: event.metaKey,
  code: event.code,
})

export const prefixChord = (chord: ShortcutChord): ShortcutChord => ({ ...chord, code: null })

export const hasModifier = ({ ctrl, alt, shift, meta }: ShortcutChord) => ctrl || alt || shift || meta

export const isModifierKey = (key: string) => ['Control', 'Alt', 'Shift', 'Meta', 'AltGraph'].includes(key)

export const sameModifiers = (a: ShortcutChord, b: ShortcutChord) =>
  a.ctrl === b.ctrl && a.alt === b.alt && a.shift === b.shift && a.meta === b.meta

/** 1 to 9 for the digit keys that complete a prefix chord. */
export const digitOfCode = (code: string | null) => Number(code?.match(/^(?:Digit|Numpad)([1-9])$/)?.[1] ?? 0)

export function matchesEvent(chord: ShortcutChord, event: ChordEvent) {
  const pressed = chordFromEvent(event)
  if (!sameModifiers(chord, pressed)) return false
  return chord.code ? chord.code === pressed.code : digitOfCode(pressed.code) > 0
}

/** Whether one key event could match both. */
export function chordsCollide(a: ShortcutChord, b: ShortcutChord) {
  if (!sameModifiers(a, b)) return false
  if (a.code && b.code) return a.code === b.code
  return !(a.code || b.code) || digitOfCode(a.code ?? b.code) > 0
}

export type ChordFault = 'incomplete' | 'needs-modifier' | 'unbindable-key'

export function validateChord(chord: ShortcutChord, { allowPrefix = false } = {}): ChordFault | null {
  const isHeld = chord.ctrl || chord.alt || chord.meta
  if (!chord.code) {
    if (!allowPrefix) return 'incomplete'
    return isHeld ? null : 'needs-modifier'
  }
  if (!BINDABLE.has(chord.code)) return 'unbindable-key'
  return isHeld || FUNCTION_KEYS.includes(chord.code) ? null : 'needs-modifier'
}

export function isEditableTarget(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false
  return target.isContentEditable || ['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName)
}
