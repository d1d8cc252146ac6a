import { expect, test } from 'vitest'
import { compareVersions } from './compareVersions'

test.each([
  ['1.10', '1.9', 1],
  ['2', '10', -1],
  ['1.0', '1', 0],
  ['01.2', '1.2', 0],
  [' 3.2.4 ', '3.2.4', 0],
  ['1.0.0-beta', '1.0.0', 1],
  ['1.2.a', '1.2.b', -1],
  ['1..2', '1.0.2', -1],
  ['1.0', '', 1],
])('%j against %j', (a, b, expected) => {
  expect(compareVersions(a, b)).toBe(expected)
})
