import { expect, test } from 'vitest'
import { autoScrollSpeed, moveKey } from './dragGeometry'

test.each([
  [50, -14],
  [110, -11.08],
  [124, -7],
  [148, 0],
  [476, 7],
  [900, 14],
])('at %i px a list from 100 to 500 scrolls by %f px a frame', (y, speed) => {
  expect(autoScrollSpeed(y, { top: 100, bottom: 500 })).toBeCloseTo(speed)
})

test.each([
  ['A', 'C', 'BCAD'],
  ['D', 'B', 'ADBC'],
  ['A', 'A', undefined],
  ['A', 'gone', undefined],
  ['gone', 'A', undefined],
])('dragging %s onto %s gives %s', (key, target, order) => {
  expect(moveKey([...'ABCD'], key, target)?.join('')).toBe(order)
})
