export type DotMatrixSide = 3 | 5
export type DotMatrixPhase = 'idle' | 'collapse' | 'hoverRipple' | 'loadingRipple'
export type DotMatrixPattern = keyof typeof DOT_MATRIX_PATTERNS

export interface DotMatrixPlace {
  index: number
  row: number
  col: number
  distanceFromCenter: number
  /** Radians, clockwise from the right. */
  angleFromCenter: number
  /** 0 in the centre, 1 in a corner. */
  radiusNormalized: number
  manhattanDistance: number
}

export interface DotMatrixCell extends DotMatrixPlace {
  phase?: DotMatrixPhase
  isActive: boolean
  reducedMotion: boolean
}

export const DOT_MATRIX_PATTERNS = {
  full: () => true,
  diamond: (cell, side) => cell.manhattanDistance <= (side === 5 ? 2 : 1),
  outline: ({ row, col }, side) => row % (side - 1) === 0 || col % (side - 1) === 0,
  cross: ({ row, col }, side) => row === side >> 1 || col === side >> 1,
  rings: (cell, side) => {
    const ring = Math.round(cell.distanceFromCenter)
    return ring === 1 || (side === 5 && ring === 2)
  },
  rose: (cell, side) =>
    cell.distanceFromCenter >= 0.75 &&
    Math.abs(Math.sin(3 * cell.angleFromCenter)) > (side === 5 ? 0.6 : 0.55),
} satisfies Record<string, (cell: DotMatrixPlace, side: DotMatrixSide) => boolean>

export function isInPattern(cell: DotMatrixPlace, side: DotMatrixSide, pattern: string): boolean {
  return (
    Object.hasOwn(DOT_MATRIX_PATTERNS, pattern) &&
    DOT_MATRIX_PATTERNS[pattern as DotMatrixPattern](cell, side)
  )
}

export const DOT_MATRIX_PLACES: Record<DotMatrixSide, DotMatrixPlace[]> = { 3: places(3), 5: places(5) }

function places(side: DotMatrixSide): DotMatrixPlace[] {
  const middle = side >> 1
  return Array.from({ length: side * side }, (_, index) => {
    const row = Math.floor(index / side)
    const col = index % side
    const distanceFromCenter = Math.hypot(row - middle, col - middle)
    return {
      index,
      row,
      col,
      distanceFromCenter,
      angleFromCenter: Math.atan2(row - middle, col - middle),
      radiusNormalized: distanceFromCenter / Math.hypot(middle, middle),
      manhattanDistance: Math.abs(row - middle) + Math.abs(col - middle),
    }
  })
}
