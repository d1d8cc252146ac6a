export type GridShape = 'square' | 'hexagon' | 'triangle' | 'circle'
export type GridDirection = 'right' | 'left' | 'up' | 'down' | 'diagonal'

export interface Cell {
  column: number
  row: number
}

/** How far the lattice has drifted: whole cells, and the pixels beyond them. */
export interface Drift {
  fx: number
  fy: number
  columnShift: number
  rowShift: number
}

const ROOT3 = Math.sqrt(3)

/** Distance between columns and rows, and after how much the pattern repeats. */
export function latticeSteps(shape: GridShape, s: number) {
  if (shape === 'hexagon') return { column: 1.5 * s, row: ROOT3 * s, wrapX: 3 * s, wrapY: ROOT3 * s }
  if (shape === 'triangle') return { column: s / 2, row: s, wrapX: s, wrapY: 2 * s }
  return { column: s, row: s, wrapX: s, wrapY: s }
}

const modulo = (value: number, by: number) => ((value % by) + by) % by

/** One frame further; at least a tenth of a pixel. */
export function driftOffset(
  [x, y]: [number, number],
  direction: GridDirection,
  speed: number,
  shape: GridShape,
  s: number,
): [number, number] {
  const { wrapX, wrapY } = latticeSteps(shape, s)
  const v = Math.max(speed, 0.1)
  const alongX = { right: -v, diagonal: -v, left: v, up: 0, down: 0 }[direction]
  const alongY = { up: v, down: -v, diagonal: -v, left: 0, right: 0 }[direction]
  return [modulo(x + alongX, wrapX), modulo(y + alongY, wrapY)]
}

export function driftOf([x, y]: [number, number], shape: GridShape, s: number): Drift {
  const { column, row } = latticeSteps(shape, s)
  return {
    fx: modulo(x, column),
    fy: modulo(y, row),
    columnShift: Math.floor(x / column),
    rowShift: Math.floor(y / row),
  }
}

const isOdd = (value: number) => modulo(value, 2) === 1

/** The cell under a point of the canvas. */
export function cellAt(
  px: number,
  py: number,
  shape: GridShape,
  s: number,
  { fx, fy, columnShift }: Drift,
): Cell {
  const [x, y] = [px - fx, py - fy]
  if (shape === 'hexagon') {
    const column = Math.round(x / (1.5 * s))
    const lowered = isOdd(column + columnShift) ? (ROOT3 * s) / 2 : 0
    return { column, row: Math.round((y - lowered) / (ROOT3 * s)) }
  }
  if (shape === 'triangle') return { column: Math.round(x / (s / 2)), row: Math.floor(y / s) }
  return { column: Math.floor(x / s), row: Math.floor(y / s) }
}

export function addCell(
  path: Path2D,
  { column: c, row: r }: Cell,
  shape: GridShape,
  s: number,
  { columnShift, rowShift }: Drift,
) {
  if (shape === 'square') return path.rect(c * s, r * s, s, s)
  if (shape === 'circle') {
    path.moveTo(c * s + s, r * s + s / 2)
    return path.arc(c * s + s / 2, r * s + s / 2, s / 2, 0, 2 * Math.PI)
  }
  const corners: [number, number][] = []
  if (shape === 'hexagon') {
    const [x, y] = [1.5 * s * c, ROOT3 * s * r + (isOdd(c + columnShift) ? (ROOT3 * s) / 2 : 0)]
    for (let i = 0; i < 6; i++)
      corners.push([x + s * Math.cos((i * Math.PI) / 3), y + s * Math.sin((i * Math.PI) / 3)])
  } else {
    const [x, top, bottom] = [(c * s) / 2, r * s, r * s + s]
    const [apex, base] = isOdd(c + columnShift + r + rowShift) ? [bottom, top] : [top, bottom]
    corners.push([x, apex], [x + s / 2, base], [x - s / 2, base])
  }
  path.moveTo(...corners[0]!)
  for (const corner of corners) path.lineTo(...corner)
  path.closePath()
}

/** Lets each cell come or go a little; tells whether any still shines. */
export function fadeCells(
  lit: Map<string, number>,
  current: Cell | undefined,
  trail: readonly Cell[],
): boolean {
  const targets = new Map<string, number>()
  if (current) targets.set(keyOf(current), 1)
  trail.forEach((cell, n) => {
    if (!targets.has(keyOf(cell))) targets.set(keyOf(cell), (trail.length - n) / (trail.length + 1))
  })
  for (const key of targets.keys()) if (!lit.has(key)) lit.set(key, 0)
  for (const [key, opacity] of lit) {
    const next = opacity + ((targets.get(key) ?? 0) - opacity) * 0.15
    if (next < 0.005) lit.delete(key)
    else lit.set(key, next)
  }
  return lit.size > 0
}

export const keyOf = ({ column, row }: Cell) => `${column},${row}`
export function cellOf(key: string): Cell {
  const [column = 0, row = 0] = key.split(',').map(Number)
  return { column, row }
}
