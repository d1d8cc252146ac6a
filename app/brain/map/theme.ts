/*
 * Reads the map's colours and font from the computed style of an element and prepares what is
 * derived from them: the lighting images and the scale of disc tones. The result is a snapshot, so
 * a change of CSS shows only after another read.
 */
import { type BrainMapGroundColors, readBrainMapGroundColors } from './ground/tiles'
import { createLighting } from './lighting'

export interface BrainGraphTheme {
  map: string
  emphasis: string
  emphasisText: string
  label: string
  link: string
  supersedes: string
  ground: BrainMapGroundColors
  lighting: ReturnType<typeof createLighting>
  font: string
  /** The colour of a disc, from a lone node's at 0 to a hub's at 1. */
  toneAt: (weight: number) => string
}

export function readBrainGraphTheme(element: Element): BrainGraphTheme {
  const style = getComputedStyle(element)
  // An unset property reads as an empty string, not null, hence `||`.
  const read = (name: string, fallback: string) =>
    style.getPropertyValue(`--brain-graph-${name}`).trim() || fallback
  return {
    map: read('map', '#141416'),
    emphasis: read('node-emphasis', '#7b80ff'),
    emphasisText: read('emphasis-text', '#babdff'),
    label: read('label', '#a1a1aa'),
    link: read('link', '#6a6a75'),
    supersedes: read('link-supersedes', '#df7f5c'),
    ground: readBrainMapGroundColors(element),
    lighting: createLighting(read('glow', 'transparent')),
    font: style.fontFamily || 'sans-serif',
    toneAt: createToneScale(read('node', '#6f6f7a'), read('node-hub', '#a5a5b2')),
  }
}

function createToneScale(from: string, to: string) {
  const start = channelsOf(from)
  const end = channelsOf(to)
  // Keeps the finished string per weight, as toneAt is called for discs at each painting.
  const tones = new Map<number, string>()
  return (weight: number) => {
    if (!tones.has(weight)) {
      // With the default colours, weight 0.5 gives `rgb(138 138 150)`.
      const mixed = start.map((channel, index) => Math.round(channel + (end[index]! - channel) * weight))
      tones.set(weight, `rgb(${mixed.join(' ')})`)
    }
    return tones.get(weight)!
  }
}

/** Red, green and blue of a colour in hex or rgb notation. */
function channelsOf(color: string): number[] {
  // Only the first three numbers count, so an alpha value is dropped.
  if (!color.startsWith('#')) return (color.match(/[\d.]+/g) ?? []).slice(0, 3).map(Number)
  // Doubles short notation: `#abc` becomes `aabbcc`.
  const digits = color.length === 4 ? color.slice(1).replace(/./g, '$&$&') : color.slice(1)
  return [0, 2, 4].map((at) => Number.parseInt(digits.slice(at, at + 2), 16))
}
