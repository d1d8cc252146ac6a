import { expect, test } from 'vitest'
import { isNameTooShort } from './shortName'

test.each([
  ['', true],
  ['ab', true],
  ['فن', true],
  ['abc', false],
  ['仕事', false],
  ['メモ', false],
  ['本', false],
])('%j is too short for a name: %s', (name, expected) => expect(isNameTooShort(name)).toBe(expected))
