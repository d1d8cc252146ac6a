/*
 * Ranks three entries with one-letter ids under various options and compares the order.
 */
import { expect, it } from 'vitest'
import { rankBrainIndexRows } from './rankRows'

/**
 * 'a' and 'c' tie at two links, so sorting by links falls back on the newer date, 'c'.
 */
const entries = [
  { id: 'a', title: 'Rye bread', linkCount: 2, createdAt: '2024-01-01' },
  { id: 'b', title: 'Bread prices', linkCount: 0, createdAt: '2024-01-03' },
  { id: 'c', title: 'Flour', linkCount: 2, createdAt: '2024-01-02' },
]
/**
 * The unknown id and the second 'c' must both vanish, which leaves c and a before the title match
 * b.
 */
const hits = ['c', 'gone', 'a', 'c'].map((entryId) => ({ entryId, snippet: 'bread' }))

it.each<[Parameters<typeof rankBrainIndexRows>[1], string]>([
  [{}, 'bca'],
  [{ sort: 'linked' }, 'cab'],
  [{ sort: 'title' }, 'bca'],
  [{ term: '  BREAD ' }, 'ba'],
  [{ term: 'bread rye' }, ''],
  [{ term: 'bread', hits }, 'cab'],
  [{ term: ' ', hits }, 'bca'],
])('ranks with %j', (options, order) => {
  expect(rankBrainIndexRows(entries, options).map(({ id }) => id)).toEqual([...order])
})

it('sorts titles as the language does, and numbers by their value', () => {
  const titled = ['Note 10', 'Ähre', 'Zimt', 'Note 2'].map((title) => ({ ...entries[0]!, id: title, title }))
  const sorted = (language: string) =>
    rankBrainIndexRows(titled, { sort: 'title', language }).map(({ title }) => title)
  expect(sorted('en')).toEqual(['Ähre', 'Note 2', 'Note 10', 'Zimt'])
  // Swedish has Ä as a letter of its own after Z, while English sorts it with A.
  expect(sorted('sv')).toEqual(['Note 2', 'Note 10', 'Zimt', 'Ähre'])
})
