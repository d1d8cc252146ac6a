import type { ShortcutChord } from './shortcutChord'

const APPLE_KEYS: Record<string, string> = {
  Backspace: '⌫',
  Delete: '⌦',
  PageUp: '⇞',
  PageDown: '⇟',
  Home: '↖',
  End: '↘',
  Escape: '⎋',
}

const KEYS: Record<string, string> = {
  Comma: ',',
  Period: '.',
  Slash: '/',
  Backslash: '\\',
  Semicolon: ';',
  Quote: "'",
  Backquote: '`',
  BracketLeft: '[',
  BracketRight: ']',
  Minus: '-',
  Equal: '=',
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  PageUp: 'PgUp',
  PageDown: 'PgDn',
  NumpadAdd: 'Num +',
  NumpadSubtract: 'Num −',
  NumpadMultiply: 'Num ×',
  NumpadDivide: 'Num ÷',
  NumpadDecimal: 'Num .',
}

export interface ChordLabelOptions {
  apple?: boolean
  /** Key labels of the user's keyboard layout, by code. */
  layout?: ReadonlyMap<string, string>
  /** Label for the digits of a prefix chord. */
  prefixKeyLabel?: string
}

/** The key labels of a chord. */
export function chordLabelParts(
  chord: ShortcutChord,
  { apple, layout, prefixKeyLabel }: ChordLabelOptions = {},
) {
  const modifiers = [
    chord.ctrl && (apple ? '⌃' : 'Ctrl'),
    chord.alt && (apple ? '⌥' : 'Alt'),
    chord.shift && (apple ? '⇧' : 'Shift'),
    chord.meta && (apple ? '⌘' : 'Win'),
  ]
  const key = chord.code ? keyLabel(chord.code, apple, layout) : prefixKeyLabel
  return [...modifiers, key].filter((part): part is string => !!part)
}

function keyLabel(code: string, apple?: boolean, layout?: ReadonlyMap<string, string>) {
  const own = layout?.get(code)
  return (
    (apple && APPLE_KEYS[code]) ||
    (own && (own.length === 1 ? own.toUpperCase() : own)) ||
    KEYS[code] ||
    code.replace(/^(Key|Digit)/, '').replace(/^Numpad/, 'Num ')
  )
}
