import { expect, it } from 'vitest'
import { brainFaceGlyph } from './glyphs'

it.each([
  [
    'constellation',
    'abc',
    6,
    6,
    'M52.1 52.6L49.9 18.9M49.9 18.9L79 39',
    '<circle cx="49.9" cy="18.9" r="5.7"/>',
  ],
  ['constellation', '', 8, 8, 'stroke-width="4.6"', '<g fill="#000">'],
  ['triad', 'abc', 3, 3, 'M50 18L77.7 66M77.7 66L22.3 66', '<circle cx="22.3" cy="66" r="12"/>'],
  ['cortex', 'abc', 14, 18, 'M59 16L41 16M58 63L42 63', '<circle cx="33" cy="44" r="7.5"/>'],
  ['orbit', 'abc', 4, 0, '100"><circle cx="50" cy="50" r="33"', '<circle cx="78.6" cy="66.5" r="8"/>'],
] as const)('draws the %s of %j', (key, seed, discCount, linkCount, link, disc) => {
  const masks = brainFaceGlyph(key, seed)
  const links = decodeURIComponent(masks.links)
  const nodes = decodeURIComponent(masks.nodes)
  expect(nodes.split('<circle')).toHaveLength(discCount + 1)
  expect(links.split('L')).toHaveLength(linkCount + 1)
  expect(links).toContain(link)
  expect(nodes).toContain(disc)
})
