/*
 * Checks the hole and its surrounding strips in a viewport of 400 by 300, with anchors inside it
 * and across its edges.
 */
import { expect, it } from 'vitest'
import { holeRadius, spotlightHole, stripsAround } from './spotlightGeometry'

const viewport = { width: 400, height: 300 }
const box = (top: number, left: number, width: number, height: number) => ({ top, left, width, height })

it.each([
  ['inside', box(50, 60, 100, 40), box(44, 54, 112, 52)],
  ['in the corner', box(0, 2, 100, 40), box(0, 0, 108, 46)],
  ['over the far edges', box(280, 350, 100, 40), box(274, 344, 56, 26)],
])('cuts the hole of an anchor %s, and the strips cover the rest once', (_, anchor, expected) => {
  const hole = spotlightHole(anchor, 6, viewport)
  expect(hole).toEqual(expected)
  // An overlap would lift the sum above 120,000, and a gap would leave it below.
  const area = [hole, ...stripsAround(hole, viewport)].reduce(
    (sum, { width, height }) => sum + width * height,
    0,
  )
  expect(area).toBe(viewport.width * viewport.height)
})

it('rounds the hole of a pill by half its height', () => {
  // The radius is capped at 40 / 2 = 20 before the padding of 6 is added.
  expect(holeRadius({ width: 120, height: 40 }, 999, 6)).toBe(26)
})
