/**
 * Describes the map's background patterns and draws them as square tiles that repeat without a
 * seam. The cell size follows the zoom but is snapped by powers of two, so the pattern never gets
 * much denser or sparser. The side of a whole tile is then rounded to device pixels, and the tile
 * is painted on a canvas of its own and turned into a repeating pattern.
 */
export const BRAIN_MAP_BACKGROUNDS = ['none', 'dots', 'grid', 'constellation'] as const

export type BrainMapBackground = (typeof BRAIN_MAP_BACKGROUNDS)[number]
type PatternedGround = Exclude<BrainMapBackground, 'none'>

export interface BrainMapGroundColors {
  field: string
  accent: string
}

interface Tile {
  ground: PatternedGround
  /** In device pixels. */
  side: number
  ratio: number
  colors: BrainMapGroundColors
}

/** `period` is a cell's side in screen pixels at zoom 1, `span` the cells along a tile's side. */
export const BRAIN_MAP_BACKGROUND_TILES: Record<PatternedGround, { period: number; span: number }> = {
  dots: { period: 26, span: 1 },
  grid: { period: 26, span: 4 },
  constellation: { period: 22, span: 4 },
}

export function readBrainMapGroundColors(element: Element): BrainMapGroundColors {
  const style = getComputedStyle(element)
  return {
    field: style.getPropertyValue('--brain-graph-grid').trim() || 'rgb(160 160 170 / 0.16)',
    accent: style.getPropertyValue('--brain-graph-grid-strong').trim() || 'rgb(160 160 170 / 0.30)',
  }
}

/** Scales the cell size with the zoom and halves or doubles it to stay within a factor of √2. */
export const snapBrainMapPeriod = (period: number, deviceScale: number, ratio: number) =>
  period * deviceScale * 2 ** Math.round(Math.log2(ratio / deviceScale))

/**
 * Rounds the whole tile, not each cell, so that repeats meet on whole pixels. For the grid at
 * scale 3 and ratio 1, the cell is 26 × 3 / 4 = 19.5 and the side 78.
 */
export const tileSide = (ground: PatternedGround, cell: number) =>
  Math.max(2, Math.round(cell * BRAIN_MAP_BACKGROUND_TILES[ground].span))

export function createTilePattern(target: CanvasRenderingContext2D, tile: Tile): CanvasPattern | null {
  const canvas = Object.assign(document.createElement('canvas'), { width: tile.side, height: tile.side })
  const context = canvas.getContext('2d')
  if (!context) return null
  paintTile(context, tile)
  return target.createPattern(canvas, 'repeat')
}

function paintTile(context: CanvasRenderingContext2D, { ground, side, ratio, colors }: Tile) {
  const { span } = BRAIN_MAP_BACKGROUND_TILES[ground]
  const cell = side / span
  const cellStarts = Array.from({ length: span }, (_, index) => index * cell)

  if (ground === 'grid') {
    const width = Math.round(ratio)
    for (const start of cellStarts) {
      // Only the line at 0 is strong, which makes it every fourth one across repeated tiles. With
      // a side of 78 the lines start at 0, 20, 39 and 59.
      context.fillStyle = start ? colors.field : colors.accent
      context.fillRect(Math.round(start), 0, width, side)
      context.fillRect(0, Math.round(start), side, width)
    }
    return
  }

  // Dots sit in the middle of their cells, so that the tile's edge doesn't cut them.
  context.fillStyle = colors.field
  for (const x of cellStarts) {
    for (const y of cellStarts) {
      context.beginPath()
      context.arc(x + cell / 2, y + cell / 2, (ground === 'dots' ? 1.15 : 0.95) * ratio, 0, Math.PI * 2)
      context.fill()
    }
  }
  if (ground === 'dots') return
  // The ring's centre is a corner shared by four cells, so it lies between the dots.
  context.strokeStyle = colors.accent
  context.lineWidth = ratio
  context.beginPath()
  context.arc(side / 2, side / 2, 3 * ratio, 0, Math.PI * 2)
  context.stroke()
}
