import { expect, test } from 'vitest'
import { matchesModelQuery } from './matchesModelQuery'

const corvid = { displayName: 'Corvid Sonnet 🪶', tags: [{ name: 'Vision' }, null] }

test.each([
  ['', true],
  ['Côrvid', true],
  ['sonnet corvid', true],
  ['crv snt', true],
  ['sonet', true],
  ['sonnte', true],
  ['sonmet', true],
  ['sonnett', true],
  ['snotne', false],
  ['vision', true],
  ['🪶', true],
  ['corvid audio', false],
])('%j: %s', (query, expected) => {
  expect(matchesModelQuery(corvid, query)).toBe(expected)
})

test('short words must be right, and a nameless model answers only to nothing', () => {
  expect(matchesModelQuery({ displayName: 'abc' }, 'acb')).toBe(false)
  expect(matchesModelQuery({ displayName: 'bacx' }, 'abcd')).toBe(false)
  expect(matchesModelQuery({}, ' ')).toBe(true)
  expect(matchesModelQuery({}, 'a')).toBe(false)
})
