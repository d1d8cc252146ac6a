/**
 * Describes an endlessly drifting grid of squares, hexagons, triangles or circles whose cells
 * light up and fade. All measures derive from one size `s`, and `latticeSteps`, `cellAt` and
 * `addCell` have to agree on the same layout, or the lit cell wouldn't be the one under the point.
 * The fading state belongs to the caller, as a map from cell key to opacity that `fadeCells`
 * changes in place.
 */
export type GridShape = 'square' | 'hexagon' | 'triangle' | 'circle'
export type GridDirection = 'right' | 'left' | 'up' | 'down' | 'diagonal'

export interface Cell {
  column: number
  row: number
}

const ROOT3 = Math.sqrt(3)
const FRAME_MS = 1000 / 60

/** Distance between columns and rows, and after how much the pattern repeats. */
export function latticeSteps(shape: GridShape, s: number) {
  // Every other column is half a row lower, so the pattern repeats only after two columns.
  if (shape === 'hexagon') return { column: 1.5 * s, row: ROOT3 * s, wrapX: 3 * s, wrapY: ROOT3 * s }
  // Neighbouring triangles overlap by half a width and point in opposite ways. A row down they are
  // flipped, so it takes two rows to repeat.
  if (shape === 'triangle') return { column: s / 2, row: s, wrapX: s, wrapY: 2 * s }
  return { column: s, row: s, wrapX: s, wrapY: s }
}

/** One turn of the endless drift: how far until the pattern repeats, at no less than a tenth of a pixel a frame. */
export function driftLoop(direction: GridDirection, speed: number, shape: GridShape, s: number) {
  const { wrapX, wrapY } = latticeSteps(shape, s)
  const x = { right: -wrapX, diagonal: -wrapX, left: wrapX, up: 0, down: 0 }[direction]
  const y = { up: wrapY, down: -wrapY, diagonal: -wrapY, left: 0, right: 0 }[direction]
  // Speed is in pixels a frame along the path, diagonal included: 80 pixels at speed 1 take 80
  // frames, about 1333 ms.
  return { x, y, duration: (Math.hypot(x, y) / Math.max(speed, 0.1)) * FRAME_MS }
}

/**
 * Not `=== 1`, because the remainder of a negative odd number is -1 and columns left of the origin
 * count too.
 */
const isOdd = (value: number) => value % 2 !== 0

/** The cell under a point of the canvas. */
export function cellAt(x: number, y: number, shape: GridShape, s: number): Cell {
  if (shape === 'hexagon') {
    const column = Math.round(x / (1.5 * s))
    const lowered = isOdd(column) ? (ROOT3 * s) / 2 : 0
    return { column, row: Math.round((y - lowered) / (ROOT3 * s)) }
  }
  // Rounded, because a triangle's column number marks its middle at `c * s / 2`, not its left
  // edge.
  if (shape === 'triangle') return { column: Math.round(x / (s / 2)), row: Math.floor(y / s) }
  return { column: Math.floor(x / s), row: Math.floor(y / s) }
}

export function addCell(path: Path2D, { column: c, row: r }: Cell, shape: GridShape, s: number) {
  if (shape === 'square') return path.rect(c * s, r * s, s, s)
  if (shape === 'circle') {
    // Moves to where the arc begins; otherwise a line would join it to the previous cell in the
    // path.
    path.moveTo(c * s + s, r * s + s / 2)
    return path.arc(c * s + s / 2, r * s + s / 2, s / 2, 0, 2 * Math.PI)
  }
  const corners: [number, number][] = []
  if (shape === 'hexagon') {
    const [x, y] = [1.5 * s * c, ROOT3 * s * r + (isOdd(c) ? (ROOT3 * s) / 2 : 0)]
    for (let i = 0; i < 6; i++)
      corners.push([x + s * Math.cos((i * Math.PI) / 3), y + s * Math.sin((i * Math.PI) / 3)])
  } else {
    const [x, top, bottom] = [(c * s) / 2, r * s, r * s + s]
    // The tip points down where column plus row is odd.
    const [apex, base] = isOdd(c + r) ? [bottom, top] : [top, bottom]
    corners.push([x, apex], [x + s / 2, base], [x - s / 2, base])
  }
  path.moveTo(...corners[0]!)
  for (const corner of corners) path.lineTo(...corner)
  path.closePath()
}

/** Advances the fading. Returns whether any cell is still changing. */
export function fadeCells(
  lit: Map<string, number>,
  current: Cell | undefined,
  trail: readonly Cell[],
): boolean {
  const targets = new Map<string, number>()
  if (current) targets.set(keyOf(current), 1)
  // A trail of three aims at 0.75, 0.5 and 0.25. The current cell keeps its 1, and a cell listed
  // twice keeps its first, stronger value.
  trail.forEach((cell, n) => {
    if (!targets.has(keyOf(cell))) targets.set(keyOf(cell), (trail.length - n) / (trail.length + 1))
  })
  // New cells enter at 0 so that they fade in too. The loop below visits only what is in `lit`.
  for (const key of targets.keys()) if (!lit.has(key)) lit.set(key, 0)
  let isChanging = false
  for (const [key, opacity] of lit) {
    const remaining = (targets.get(key) ?? 0) - opacity
    isChanging ||= Math.abs(remaining) > 0.001
    // Covers 15 % of the remaining way per call, so the pace depends on how often it is called. It
    // would never quite reach 0, hence the removal below 0.005.
    const next = opacity + remaining * 0.15
    if (next < 0.005) lit.delete(key)
    else lit.set(key, next)
  }
  return isChanging
}

export const keyOf = ({ column, row }: Cell) => `${column},${row}`
/**
 * Reverses `keyOf`.
 */
export function cellOf(key: string): Cell {
  const [column = 0, row = 0] = key.split(',').map(Number)
  return { column, row }
}
