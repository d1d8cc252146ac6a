import { expect, test } from 'vitest'
import { TRANSCRIPT_SMOOTH_STREAMING } from './markdownProfile'
import { charactersDue, wholeCharacters } from './pacing'

test.each([
  ['a short rest comes at the slowest rate', 10, 100, 10],
  ['the text trails by its latency', 550, 16, 16],
  ['a backlog is caught up faster', 1300, 16, 80],
  ['one step never shows more than the limit', 50_000, 16, 96],
  ['not even after a long pause', 50_000, 5000, 100],
])('%s', (_name, waiting, elapsed, expected) => {
  expect(charactersDue(waiting, elapsed, TRANSCRIPT_SMOOTH_STREAMING)).toBeCloseTo(expected)
})

test('a character of two code units is never cut', () => {
  expect(wholeCharacters('a😀b', 2)).toBe(3)
  expect(wholeCharacters('a😀b', 3)).toBe(3)
})
