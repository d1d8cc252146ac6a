import { type BrainGlyph, constellationGlyph } from './glyph'

/** CSS images. */
export interface BrainMasks {
  links: string
  nodes: string
}

/** The smaller the avatar, the bolder its drawing. */
const DRAWING = {
  16: { stroke: 6.8, smallestRadius: 7.4 },
  24: { stroke: 5.6, smallestRadius: 6.3 },
  48: { stroke: 4.6, smallestRadius: 5.5 },
}

export type MaskResolution = keyof typeof DRAWING

const cache = new Map<string, BrainMasks>()

export function brainAvatarMasks(seed: string, resolution: MaskResolution): BrainMasks {
  const key = `${resolution}|${seed}`
  if (!cache.has(key)) cache.set(key, glyphMasks(constellationGlyph(seed), resolution))
  return cache.get(key)!
}

export function glyphMasks({ discs, edges }: BrainGlyph, resolution: MaskResolution): BrainMasks {
  const { stroke, smallestRadius } = DRAWING[resolution]
  const point = (index: number) => `${round(discs[index]!.x)} ${round(discs[index]!.y)}`
  const path = edges.map(([from, to]) => `M${point(from)}L${point(to)}`).join('')
  const circles = discs.map(
    ({ x, y, r }) => `<circle cx="${round(x)}" cy="${round(y)}" r="${round(Math.max(r, smallestRadius))}"/>`,
  )
  return {
    links: toImage(
      `<path d="${path}" fill="none" stroke="#000" stroke-width="${stroke}" stroke-linecap="round"/>`,
    ),
    nodes: toImage(`<g fill="#000">${circles.join('')}</g>`),
  }
}

const round = (value: number) => Math.round(value * 10) / 10

function toImage(shapes: string) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${shapes}</svg>`
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
}
