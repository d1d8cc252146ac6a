import { expect, test } from 'vitest'
import { textDirection } from './textDirection'

test.each([
  ['سلام world and more words', false, 'rtl'],
  ['React یک کتابخانه است', false, 'rtl'],
  ['The word سلام means hello', false, 'ltr'],
  ['۱۲۳ 456', false, undefined],
  ['React', true, undefined],
  ['React', false, 'ltr'],
])('%s (growing: %s) runs %s', (text, isGrowing, expected) => {
  expect(textDirection(text, isGrowing)).toBe(expected)
})
