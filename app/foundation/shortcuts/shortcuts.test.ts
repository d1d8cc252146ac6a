import { expect, test } from 'vitest'
import { chordLabelParts } from './chordLabels'
import { findConflicts, listBindings, readOverrides, withBinding, withoutBinding } from './shortcutBindings'
import { chordToText, matchesEvent, parseChord, validateChord } from './shortcutChord'

const chord = (text: string) => parseChord(text)!
const press = (text: string) => {
  const { ctrl, alt, shift, meta, code } = chord(text)
  return { ctrlKey: ctrl, altKey: alt, shiftKey: shift, metaKey: meta, code: code ?? '' }
}

test.each([
  ['Ctrl+Shift+KeyO', 'Ctrl+Shift+KeyO'],
  ['Shift+Ctrl+KeyO', 'Ctrl+Shift+KeyO'],
  ['Ctrl', 'Ctrl'],
  ['Ctrl+KeyK+KeyJ', null],
  ['KeyK+Ctrl', null],
  ['Ctrl+Ctrl+KeyK', null],
  ['Ctrl+Escape', null],
  ['', null],
  [null, null],
])('%j reads as %j', (text, expected) => {
  const parsed = parseChord(text)
  expect(parsed && chordToText(parsed)).toBe(expected)
})

test.each([
  ['Shift+KeyA', false, 'needs-modifier'],
  ['F2', false, null],
  ['Alt', false, 'incomplete'],
  ['Alt', true, null],
  ['Shift', true, 'needs-modifier'],
])('%s with prefixes %s: %s', (text, allowPrefix, fault) => {
  expect(validateChord(chord(text), { allowPrefix })).toBe(fault)
})

test('a prefix is completed by a digit, with exactly its modifiers', () => {
  expect(matchesEvent(chord('Ctrl'), press('Ctrl+Numpad3'))).toBe(true)
  expect(matchesEvent(chord('Ctrl'), press('Ctrl+Digit0'))).toBe(false)
  expect(matchesEvent(chord('Ctrl'), press('Ctrl+Shift+Digit3'))).toBe(false)
})

test.each([
  ['search-conversations', 'Ctrl+Digit3', 'command:jump-to-recent-chat'],
  ['search-conversations', 'Ctrl+Alt+KeyQ', 'altgr'],
  ['search-conversations', 'Ctrl+Alt+Meta+KeyQ', ''],
  ['search-conversations', 'Ctrl+KeyI', 'editor'],
  ['toggle-sidebar', 'Ctrl+KeyI', ''],
  ['toggle-sidebar', 'Ctrl+KeyT', 'unreachable'],
  ['toggle-sidebar', 'Alt+KeyT', 'app'],
  ['toggle-sidebar', 'Shift+Meta+KeyW', 'unreachable'],
  ['new-chat', 'Shift+Meta+KeyZ', 'editor'],
])('%s on %s: %s', (id, text, expected) => {
  const found = findConflicts(listBindings({}), id, chord(text))
  expect(found.map(({ kind, commandId }) => [kind, commandId].filter(Boolean).join(':')).join()).toBe(
    expected,
  )
})

test('a reset takes the keys back', () => {
  const moved = withBinding(
    withBinding({}, 'search-conversations', chord('Alt+KeyS')),
    'new-chat',
    chord('Ctrl+KeyK'),
  )
  expect(withoutBinding(moved, 'search-conversations')).toEqual({ 'new-chat': null })
})

test('what was stored badly counts as nothing', () => {
  for (const stored of [null, [], 'x', 3]) expect(readOverrides(stored)).toEqual({})
  expect(
    readOverrides({
      'new-chat': 'Shift+Ctrl+KeyJ',
      'open-settings': 'Ctrl+Comma',
      'open-playground': 'Ctrl+KeyJ',
      'toggle-theme': 'KeyJ',
      'jump-to-recent-chat': 'Alt+Digit1',
      'next-conversation': null,
      unknown: 'Ctrl+KeyJ',
    }),
  ).toEqual({ 'new-chat': 'Ctrl+Shift+KeyJ', 'next-conversation': null })
})

test('labels are those of the keyboard', () => {
  expect(chordLabelParts(chord('Ctrl+Shift+KeyO'))).toEqual(['Ctrl', 'Shift', 'O'])
  expect(chordLabelParts(chord('Ctrl+Meta+Backspace'), { apple: true })).toEqual(['⌃', '⌘', '⌫'])
  expect(chordLabelParts(chord('Ctrl+KeyY'), { layout: new Map([['KeyY', 'z']]) })).toEqual(['Ctrl', 'Z'])
  expect(chordLabelParts(chord('Ctrl'), { prefixKeyLabel: '1–9' })).toEqual(['Ctrl', '1–9'])
})
