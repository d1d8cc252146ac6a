import { expect, test } from 'vitest'
import { colourRamp, type Dot, layDots, moveDots, pushDot, shockDots } from './dots'

const lone = (): Dot => layDots(4, 4, 4, 28)[0]!

test('the grid is centred in whatever room there is', () => {
  expect(layDots(60, 10, 4, 28).map(({ cx, cy }) => [cx, cy])).toEqual([
    [14, 5],
    [46, 5],
  ])
})

test('a click pushes outward, weaker with distance, and not at the edge', () => {
  const [near, far] = [lone(), lone()]
  shockDots([near], [near.cx - 100, near.cy], 260, 5, 750)
  shockDots([far], [far.cx - 260, far.cy], 260, 5, 750)
  expect(near.vx).toBeCloseTo(307.7, 1)
  expect(far.phase).toBe('idle')
})

test('no push carries a dot beyond 130 px; it springs back past its place and rests there', () => {
  const dot = lone()
  pushDot(dot, [90_000, 0], 750)
  pushDot(dot, [0, 90_000], 750)
  const way: number[] = []
  while (moveDots([dot], 1 / 120, 750, 1.5)) way.push(dot.ox)
  expect(Math.max(...way)).toBeGreaterThan(120)
  expect(Math.max(...way)).toBeLessThanOrEqual(130)
  expect(Math.min(...way)).toBeLessThan(-5)
  expect([dot.ox, dot.oy, dot.phase]).toEqual([0, 0, 'idle'])
})

test('the ramp mixes two colours; what is no colour counts as black', () => {
  expect(colourRamp('#d2d2e4', '3c44ff').filter((_, i) => i % 11 === 0)).toEqual([
    'rgb(210,210,228)',
    'rgb(60,68,255)',
  ])
  expect(colourRamp('red', '#ffffff')[0]).toBe('rgb(0,0,0)')
})
