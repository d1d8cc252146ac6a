import { expect, test } from 'vitest'
import { readableColor } from './readableColor'

test.each([
  ['readable already', '#dbd7caee', '#121212', '#dbd7caee'],
  ['a pale comment on white', '#a0ada0', '#ffffff', '#687068'],
  ['a dark one on black', '#758575dd', '#121212', '#7e8a7e'],
  ['a short colour', '#333', '#000', '#7a7a7a'],
])('%s', (_, color, background, expected) => {
  expect(readableColor(color, background)).toBe(expected)
})
