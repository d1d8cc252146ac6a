import { expect, it } from 'vitest'
import { constellationGlyph } from './glyph'
import { brainAvatarMasks } from './masks'
import { brainAvatarPalette } from './palette'
import { seedHash } from './seedHash'

it.each([
  ['abc', 193485963, '#34d399', 5],
  ['', 5381, '#60a5fa', 7],
])('gives %j the same look on every device', (seed, hash, firstStop, satellites) => {
  expect(seedHash(seed)).toBe(hash)
  expect(brainAvatarPalette(seed).stops[0]).toBe(firstStop)
  expect(constellationGlyph(seed).discs).toHaveLength(satellites + 1)
})

it('joins the discs, and enlarges the smallest in a small avatar', () => {
  expect(constellationGlyph('abc').edges.join(' ')).toBe('0,1 1,2 2,3 0,4 4,5 2,5')
  const nodes = decodeURIComponent(brainAvatarMasks('abc', 24).nodes)
  expect(nodes).toContain('<circle cx="52.1" cy="52.6" r="10.3"/><circle cx="49.9" cy="18.9" r="6.3"/>')
})
