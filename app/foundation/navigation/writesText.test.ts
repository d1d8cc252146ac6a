import { expect, test } from 'vitest'
import { writesText } from './writesText'

const press = (key?: string, held = {}) => ({ key, ...held }) as KeyboardEvent

test.each([
  ['a letter', press('a'), true],
  ['a space', press(' '), true],
  ['the Arabic key of two letters', press('لا'), true],
  ['the same on Windows', press('Unidentified'), true],
  ['Enter', press('Enter'), false],
  ['F5', press('F5'), false],
  ['a shortcut', press('k', { ctrlKey: true }), false],
  ['a form that the browser fills in', press(), false],
])('%s writes text: %o', (_, event, expected) => {
  expect(writesText(event)).toBe(expected)
})
