/*
 * Checks the slider's rules as pure functions, without a component. Two scales with the same five
 * names cover both kinds: one step per tier, and tiers that span many steps.
 */
import { expect, test } from 'vitest'
import { isDiscrete, snapValue, type TierScale, tierLabel, tierValue, valueForKey } from './tierRules'

const five: TierScale = { min: 0, max: 4, step: 1, tiers: ['a', 'b', 'c', 'd', 'e'] }
const hundred: TierScale = { min: 0, max: 100, step: 1, tiers: ['a', 'b', 'c', 'd', 'e'] }

test('few steps glide and snap, many are left to the slider', () => {
  expect([isDiscrete(five), isDiscrete(hundred), isDiscrete({ ...five, max: 0 })]).toEqual([
    true,
    false,
    false,
  ])
  expect(snapValue(2.6, five)).toBe(3)
})

test.each([
  [3, 2.6, five, 'd'],
  [50, 50, hundred, 'c'],
  [99, 99, hundred, 'e'],
  [0, 0, { ...five, max: 0 }, 'e'],
])('%s, shown at %s', (committed, shown, scale, label) => {
  expect(tierLabel(committed, shown, scale, 'top')).toBe(label)
})

test('the buttons spread over the scale', () => {
  expect(five.tiers.map((_, index) => tierValue(index, hundred))).toEqual([0, 25, 50, 75, 100])
})

test.each([
  ['ArrowRight', false, 3],
  ['ArrowRight', true, 1],
  ['ArrowUp', true, 3],
  ['End', false, 4],
  ['Tab', false, null],
])('%s, right to left %s', (key, isRtl, expected) => {
  // Right to left swaps only the horizontal arrows; up still means more.
  expect(valueForKey(key, 2, five, isRtl)).toBe(expected)
})

test('a key may leave the grid but not the scale', () => {
  // 9 + 3 would be 12, so the scale's end is taken although it is no multiple of 3.
  expect(valueForKey('ArrowUp', 9, { min: 0, max: 10, step: 3, tiers: [] }, false)).toBe(10)
})
