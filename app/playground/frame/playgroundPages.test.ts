/*
 * Checks the navigation against the bench pages that exist, and the label filter against the real
 * entries.
 */
import { expect, test } from 'vitest'
import { BENCHES } from './loadBench'
import { filterPlaygroundPages, PLAYGROUND_NAV_ENTRIES } from './playgroundPages'

test('every entry of the navigation has a page', () => {
  expect(PLAYGROUND_NAV_ENTRIES.filter(({ to }) => !BENCHES.has(to))).toEqual([])
})

// Capitals and padding do not matter to the search; `surfaces` names a section and no page, so
// nothing remains.
test.each([
  [' JELLY ', { Components: ['Jellyfish', 'Jelly loaders', 'Jelly avatars'] }],
  ['surfaces', {}],
])('the filter "%s" searches labels only and drops empty sections', (filter, expected) => {
  const found = filterPlaygroundPages(filter).map(({ label, entries }) => [
    label,
    entries.map((page) => page.label),
  ])
  expect(Object.fromEntries(found)).toEqual(expected)
})
