/*
 * Checks the grid's geometry and fading with plain numbers and no canvas. The expected cells lie
 * close to borders, where rounding decides.
 */
import { expect, test } from 'vitest'
import { cellAt, driftLoop, fadeCells, type GridDirection } from './lattice'

test.each<[GridDirection, [number, number]]>([
  ['right', [-40, 0]],
  ['left', [40, 0]],
  ['up', [0, 80]],
  ['down', [0, -80]],
  ['diagonal', [-40, -80]],
])('the lattice drifts %s and repeats', (direction, [x, y]) => {
  expect(driftLoop(direction, 1, 'triangle', 40)).toMatchObject({ x, y })
})

test('it always drifts a little', () => {
  // The speed is raised to 0.1 pixels a frame, so 60 pixels take 600 frames of 1000 / 60 ms.
  expect(driftLoop('left', -3, 'square', 60).duration).toBeCloseTo(10_000)
})

test('a point finds its cell in every shape', () => {
  expect(cellAt(85, 41, 'square', 40)).toEqual({ column: 2, row: 1 })
  // Column 1 is lowered by about 34.6, which leaves 0.4 and so row 0. Column 2 isn't lowered, and
  // 35 / 69.3 rounds up to row 1.
  expect(cellAt(60, 35, 'hexagon', 40)).toEqual({ column: 1, row: 0 })
  expect(cellAt(120, 35, 'hexagon', 40)).toEqual({ column: 2, row: 1 })
  expect(cellAt(20, 70, 'triangle', 40)).toEqual({ column: 1, row: 1 })
})

test('cells come and go softly; a trail stays lit, weaker with age', () => {
  const lit = new Map<string, number>()
  const cell = (column: number) => ({ column, row: 0 })
  // After 60 rounds less than a ten-thousandth of the way is left, so the next call reports that
  // nothing changes.
  for (let i = 0; i < 60; i++) fadeCells(lit, undefined, [cell(3), cell(2), cell(1)])
  expect([3, 2, 1].map((column) => lit.get(`${column},0`)!.toFixed(2))).toEqual(['0.75', '0.50', '0.25'])
  expect(fadeCells(lit, undefined, [cell(3), cell(2), cell(1)])).toBe(false)
  expect(fadeCells(lit, undefined, [])).toBe(true)
  expect(lit.get('3,0')).toBeCloseTo(0.75 * 0.85, 2)
  for (let i = 0; i < 60; i++) fadeCells(lit, undefined, [])
  expect(lit.size).toBe(0)
})
