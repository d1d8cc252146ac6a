import { expect, test } from 'vitest'
import { cellAt, driftOf, driftOffset, fadeCells, type GridDirection } from './lattice'

test.each<[GridDirection, [number, number]]>([
  ['right', [39, 0]],
  ['left', [1, 0]],
  ['up', [0, 1]],
  ['down', [0, 79]],
  ['diagonal', [39, 79]],
])('the lattice drifts %s and repeats', (direction, offset) => {
  expect(driftOffset([0, 0], direction, 1, 'triangle', 40)).toEqual(offset)
})

test('it always drifts a little', () => {
  expect(driftOffset([0, 0], 'left', -3, 'square', 40)[0]).toBeCloseTo(0.1)
})

test('a point finds its cell in every shape, also after a drift', () => {
  const still = driftOf([0, 0], 'square', 40)
  expect(cellAt(85, 41, 'square', 40, still)).toEqual({ column: 2, row: 1 })
  expect(cellAt(60, 35, 'hexagon', 40, still)).toEqual({ column: 1, row: 0 })
  expect(cellAt(60, 35, 'hexagon', 40, driftOf([60, 0], 'hexagon', 40))).toEqual({ column: 1, row: 1 })
  expect(cellAt(20, 70, 'triangle', 40, still)).toEqual({ column: 1, row: 1 })
})

test('cells come and go softly; a trail stays lit, weaker with age', () => {
  const lit = new Map<string, number>()
  const cell = (column: number) => ({ column, row: 0 })
  for (let i = 0; i < 60; i++) fadeCells(lit, undefined, [cell(3), cell(2), cell(1)])
  expect([3, 2, 1].map((column) => lit.get(`${column},0`)!.toFixed(2))).toEqual(['0.75', '0.50', '0.25'])
  fadeCells(lit, undefined, [])
  expect(lit.get('3,0')).toBeCloseTo(0.75 * 0.85, 2)
  for (let i = 0; i < 60; i++) fadeCells(lit, undefined, [])
  expect(lit.size).toBe(0)
})
