import { seededRandom } from '@/foundation/runtime/seededRandom'
import { seedHash } from './seedHash'

/** Discs in a 100 × 100 space, hub first, and links as index pairs. */
export interface BrainGlyph {
  discs: { x: number; y: number; r: number }[]
  edges: [number, number][]
}

/** Don't change the order of the random draws: that would change every Brain's emblem. */
export function constellationGlyph(seed: string): BrainGlyph {
  const draw = seededRandom(seedHash(seed) || 1)
  const count = 5 + Math.floor(draw() * 3)
  const discs = [{ x: 50 + (draw() - 0.5) * 9, y: 50 + (draw() - 0.5) * 9, r: 10 + draw() * 2.5 }]

  const step = 360 / count
  for (let index = 0; index < count; index++) {
    const angle = ((index * step - 90 + (draw() - 0.5) * step * 0.55) * Math.PI) / 180
    const distance = 28 + draw() * 8
    discs.push({
      x: 50 + Math.cos(angle) * distance,
      y: 50 + Math.sin(angle) * distance,
      r: 5.5 + draw() * 3,
    })
  }

  const edges: BrainGlyph['edges'] = [[0, 1]]
  for (let index = 2; index <= count; index++) edges.push([draw() < 0.55 ? 0 : index - 1, index])
  const chordStart = Math.floor(draw() * count)
  const chordEnd = (chordStart + 2 + Math.floor(draw() * Math.max(1, count - 3))) % count
  edges.push([chordStart + 1, chordEnd + 1])
  return { discs, edges }
}
