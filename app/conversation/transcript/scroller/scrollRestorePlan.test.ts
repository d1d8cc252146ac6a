import { expect, test } from 'vitest'
import { planScrollRestore, type SavedScroll } from './scrollRestorePlan'

const saved = (fields: Partial<SavedScroll> = {}): SavedScroll => ({
  measurementKey: 'w768',
  outerAnchor: { type: 'item', itemKey: 'b', offsetWithinItemPx: 30 },
  itemHeights: { a: 100, b: 300, gone: 50 },
  ...fields,
})

const plan = (threadState: SavedScroll | null, keys = ['a', 'b', 'c']) =>
  planScrollRestore({
    threadState,
    measurementKey: 'w768',
    keys,
    estimateOf: () => 200,
    paddingStart: 60,
    paddingEnd: 140,
    gap: 0,
    viewportHeight: 500,
    endThresholdPx: 120,
  })

const bottom = (distanceFromBottomPx: number) =>
  saved({ outerAnchor: { type: 'bottom', distanceFromBottomPx } })

test.each([
  ['a first visit', plan(null), 'land-at-end', 0],
  ['no messages', plan(saved(), []), 'land-at-end', 0],
  ['another width', plan(saved({ measurementKey: 'w300' })), 'land-at-end', 0],
  ['no usable height', plan(saved({ itemHeights: { a: 0, b: Number.NaN, c: -1 } })), 'land-at-end', 0],
  ['a place 120 px above the end', plan(bottom(120)), 'restore-at-end', 60 + 100 + 300 + 200 + 140 - 500],
  ['a place 121 px above the end', plan(bottom(121)), 'land-at-end', 0],
  ['a later row', plan(saved()), 'repair', 60 + 100 + 30],
  [
    'the first row',
    plan(saved({ outerAnchor: { type: 'item', itemKey: 'a', offsetWithinItemPx: -90 } })),
    'restore',
    0,
  ],
  ['a row that was deleted', plan(saved(), ['a', 'c']), 'land-at-end', 0],
] as const)('%s', (_, { intent, offset }, expectedIntent, expectedOffset) => {
  expect([intent, offset]).toEqual([expectedIntent, expectedOffset])
})

test('the seed lays known rows out among the estimated ones', () => {
  expect(plan(saved({ itemHeights: { b: 300, c: 80 } })).seed).toEqual([
    { index: 1, key: 'b', start: 260, end: 560, size: 300, lane: 0 },
    { index: 2, key: 'c', start: 560, end: 640, size: 80, lane: 0 },
  ])
})
