import { expect, test } from 'vitest'
import { addTexts } from '@/foundation/i18n/i18n'
import { matchesModelQuery } from './matchesModelQuery'

const corvid = { displayName: 'Corvid Sonnet 🪶', company: 'Halden Labs', tags: [{ name: 'Vision' }, null] }

addTexts('fa', { 'model-tags.vision': 'بینایی' })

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
  ['halden', true],
  ['alden', false],
  ['بينا', true],
])('%j: %s', (query, expected) => {
  expect(matchesModelQuery(corvid, query)).toBe(expected)
})

test('short words must be right, and a nameless model answers only to nothing', () => {
  expect(matchesModelQuery({ displayName: 'abc' }, 'acb')).toBe(false)
  expect(matchesModelQuery({ displayName: 'bacx' }, 'abcd')).toBe(false)
  expect(matchesModelQuery({}, ' ')).toBe(true)
  expect(matchesModelQuery({}, 'a')).toBe(false)
})
