import {
  ALTGR_CODES,
  chordsCollide,
  chordToText,
  parseChord,
  type ShortcutChord,
  validateChord,
} from './shortcutChord'
import { SHORTCUT_COMMANDS, type ShortcutCommand, shortcutCommandById } from './shortcutCommands'

/** Custom shortcuts by command. Null: no shortcut. */
export type ShortcutOverrides = Record<string, string | null>

export interface ShortcutBinding {
  id: string
  command: ShortcutCommand
  chord: ShortcutChord | null
  isDefault: boolean
}

export interface ShortcutConflict {
  kind: 'command' | 'unreachable' | 'browser' | 'editor' | 'app' | 'altgr'
  severity: 'blocking' | 'warning'
  commandId?: string
}

/** Normalises the order of modifiers. */
const chords = (...groups: [prefix: string, keys: string][]) =>
  new Set(
    groups.flatMap(([prefix, keys]) => keys.split(' ').map((key) => chordToText(parseChord(prefix + key)!))),
  )

/** Handled by the browser or the system before the page gets them. */
const UNREACHABLE = chords(
  ['Ctrl+', 'KeyW KeyT KeyN'],
  ['Ctrl+Shift+', 'KeyW KeyT KeyN KeyQ'],
  ['Meta+', 'KeyQ KeyW KeyN KeyM KeyH Space'],
  ['Shift+Meta+', 'KeyW KeyN'],
  ['', 'Alt+F4 Alt+Meta+KeyI F11 F12'],
)
const BROWSER = chords(
  ['Ctrl+', 'KeyS KeyK KeyE KeyP KeyF KeyD KeyR KeyO KeyL KeyU KeyJ KeyG KeyH'],
  ['Ctrl+Shift+', 'KeyR KeyP KeyO KeyB KeyJ KeyI KeyC'],
  ['Meta+', 'KeyS KeyP KeyF KeyD KeyR KeyO KeyL'],
  ['', 'F1 F3 F5 F6'],
)
const EDITOR = chords(
  ['Ctrl+', 'KeyB KeyI KeyU KeyZ KeyY KeyA KeyC KeyV KeyX ArrowLeft ArrowRight Backspace Delete'],
  ['Ctrl+Shift+', 'KeyZ KeyS KeyX KeyB Digit7 Digit8 Digit9'],
  ['Meta+', 'KeyB KeyI KeyU KeyZ KeyA KeyC KeyV KeyX'],
  ['Shift+Meta+', 'KeyZ'],
)
const APP = chords(['Alt+', 'KeyT'])

/** Drops invalid entries. */
export function readOverrides(stored: unknown): ShortcutOverrides {
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return {}
  return Object.fromEntries(
    Object.entries(stored).flatMap(([id, value]): [string, string | null][] => {
      const command = shortcutCommandById(id)
      if (!command || command.hidden) return []
      if (value === null) return [[id, null]]
      const chord = parseChord(value)
      const isPrefix = !command.defaultChord.code
      if (!chord || !chord.code !== isPrefix || validateChord(chord, { allowPrefix: isPrefix })) return []
      const text = chordToText(chord)
      return text === chordToText(command.defaultChord) ? [] : [[id, text]]
    }),
  )
}

export function listBindings(overrides: ShortcutOverrides): ShortcutBinding[] {
  return SHORTCUT_COMMANDS.map((command) => {
    const isDefault = command.hidden || !(command.id in overrides)
    const chord = isDefault ? command.defaultChord : parseChord(overrides[command.id])
    return { id: command.id, command, chord, isDefault }
  })
}

export function findConflicts(
  bindings: ShortcutBinding[],
  id: string,
  chord: ShortcutChord,
): ShortcutConflict[] {
  const conflicts: ShortcutConflict[] = bindings
    .filter((other) => other.id !== id && other.chord && chordsCollide(other.chord, chord))
    .map((other) => ({ kind: 'command', severity: 'blocking', commandId: other.id }))
  if (!chord.code) return conflicts

  const text = chordToText(chord)
  if (UNREACHABLE.has(text)) conflicts.push({ kind: 'unreachable', severity: 'blocking' })
  else if (BROWSER.has(text)) conflicts.push({ kind: 'browser', severity: 'warning' })
  if (shortcutCommandById(id)?.worksWhileTyping && EDITOR.has(text)) {
    conflicts.push({ kind: 'editor', severity: 'warning' })
  }
  if (APP.has(text)) conflicts.push({ kind: 'app', severity: 'warning' })
  if (chord.ctrl && chord.alt && !chord.meta && ALTGR_CODES.has(chord.code)) {
    conflicts.push({ kind: 'altgr', severity: 'warning' })
  }
  return conflicts
}

export const hasBlockingConflict = (conflicts: ShortcutConflict[]) =>
  conflicts.some(({ severity }) => severity === 'blocking')

export function withBinding(
  overrides: ShortcutOverrides,
  id: string,
  chord: ShortcutChord | null,
): ShortcutOverrides {
  const { [id]: _, ...others } = overrides
  const command = shortcutCommandById(id)
  const text = chord && chordToText(chord)
  return command && text === chordToText(command.defaultChord) ? others : { ...others, [id]: text }
}

/** Restores the default. Another command that uses its keys loses them. */
export function withoutBinding(overrides: ShortcutOverrides, id: string): ShortcutOverrides {
  const { [id]: _, ...others } = overrides
  const own = shortcutCommandById(id)?.defaultChord
  if (!own) return others
  const losers = listBindings(others).filter(
    (other) => other.id !== id && other.chord && chordsCollide(other.chord, own),
  )
  return { ...others, ...Object.fromEntries(losers.map((other) => [other.id, null])) }
}
