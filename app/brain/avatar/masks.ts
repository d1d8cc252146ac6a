import { type BrainGlyph, constellationGlyph } from './glyph'

/** CSS images. */
export interface BrainMasks {
  links: string
  nodes: string
}

interface Drawing {
  stroke: number
  smallestRadius?: number
  /** SVG markup for links that are no straight lines. */
  extraLinks?: string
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
  if (!cache.has(key)) cache.set(key, glyphMasks(constellationGlyph(seed), DRAWING[resolution]))
  return cache.get(key)!
}

export function glyphMasks({ discs, edges }: BrainGlyph, drawing: Drawing): BrainMasks {
  const { stroke, smallestRadius = 0, extraLinks = '' } = drawing
  const point = (index: number) => `${round(discs[index]!.x)} ${round(discs[index]!.y)}`
  const path = edges.map(([from, to]) => `M${point(from)}L${point(to)}`).join('')
  const circles = discs.map(
    ({ x, y, r }) => `<circle cx="${round(x)}" cy="${round(y)}" r="${round(Math.max(r, smallestRadius))}"/>`,
  )
  const lines =
    path && `<path d="${path}" fill="none" stroke="#000" stroke-width="${stroke}" stroke-linecap="round"/>`
  return {
    links: svgMaskImage('0 0 100 100', lines + extraLinks),
    nodes: svgMaskImage('0 0 100 100', `<g fill="#000">${circles.join('')}</g>`),
  }
}

const round = (value: number) => Math.round(value * 10) / 10

export function svgMaskImage(viewBox: string, shapes: string, stretch = false): string {
  const fit = stretch ? ' preserveAspectRatio="none"' : ''
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}"${fit}>${shapes}</svg>`
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
}
