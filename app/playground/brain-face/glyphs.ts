import { type BrainGlyph, constellationGlyph } from '@/brain/avatar/glyph'
import { type BrainMasks, glyphMasks } from '@/brain/avatar/masks'

type Disc = BrainGlyph['discs'][number]
export type GlyphKey = keyof typeof BRAIN_FACE_GLYPHS | 'constellation'

const disc = (x: number, y: number, r: number): Disc => ({ x, y, r })

const RIGHT_LOBE = [
  disc(59, 16, 6.5),
  disc(77, 23, 7),
  disc(87, 41, 7),
  disc(83, 61, 7),
  disc(70, 76, 6.5),
  disc(58, 63, 6),
  disc(67, 44, 7.5),
]
const LEFT_LOBE = RIGHT_LOBE.map(({ x, y, r }) => disc(100 - x, y, r))
const NEURON = [
  disc(26, 50, 13),
  disc(11, 25, 5.5),
  disc(11, 75, 5.5),
  disc(55, 50, 7.5),
  disc(84, 24, 6.5),
  disc(87, 52, 6.5),
  disc(81, 78, 6.5),
]
const GRID = [19, 50, 81].flatMap((y) => [19, 50, 81].map((x) => disc(x, y, x === 50 && y === 50 ? 10 : 7)))
const ORBIT = '<circle cx="50" cy="50" r="33" fill="none" stroke="#000" stroke-width="4.5"/>'

const BRAIN_FACE_GLYPHS = {
  triad: web(ringDiscs(3, 32, 12), '0-1 1-2 2-0', 6),
  hub: web([disc(50, 50, 14.5), ...ringDiscs(6, 35, 8)], '0-1 0-2 0-3 0-4 0-5 0-6', 5.5),
  molecule: web([...ringDiscs(6, 33, 9), disc(50, 50, 10.5)], '0-1 1-2 2-3 3-4 4-5 5-0 6-0 6-2 6-4', 5),
  synapse: web(NEURON, '0-1 0-2 0-3 3-4 3-5 3-6', 5),
  cortex: web(
    [...RIGHT_LOBE, ...LEFT_LOBE],
    '0-1 1-2 2-3 3-4 4-5 5-6 6-0 6-2 7-8 8-9 9-10 10-11 11-12 12-13 13-7 13-9 0-7 5-12',
    4,
  ),
  orbit: glyphMasks(
    { discs: [disc(50, 50, 13), ...ringDiscs(3, 33, 8)], edges: [] },
    { stroke: 4.5, extraLinks: ORBIT },
  ),
  lattice: web(GRID, '0-1 1-2 3-4 4-5 6-7 7-8 0-3 3-6 1-4 4-7 2-5 5-8', 4.5),
}

const constellations = new Map<string, BrainMasks>()

export function brainFaceGlyph(key: GlyphKey, brainId: string): BrainMasks {
  if (key !== 'constellation') return BRAIN_FACE_GLYPHS[key]
  const masks = constellations.get(brainId) ?? glyphMasks(constellationGlyph(brainId), { stroke: 4.6 })
  constellations.set(brainId, masks)
  return masks
}

/** `links` names pairs of discs by index: '0-1 1-2'. */
function web(discs: Disc[], links: string, stroke: number): BrainMasks {
  const edges = links.split(' ').map((link) => link.split('-').map(Number) as [number, number])
  return glyphMasks({ discs, edges }, { stroke })
}

/** Clockwise from the top. */
function ringDiscs(count: number, radius: number, discRadius: number): Disc[] {
  return Array.from({ length: count }, (_, index) => {
    const angle = (index / count) * 2 * Math.PI
    return disc(50 + Math.sin(angle) * radius, 50 - Math.cos(angle) * radius, discRadius)
  })
}
