export interface IndexTickFocus {
  onScreen: readonly number[]
  /** -1 for none. */
  reading: number
  /** -1 for none. */
  pointer: number
}

/** How prominent a tick is, from 0 to 3. */
export function indexTickWeights({ onScreen, reading, pointer }: IndexTickFocus): (index: number) => number {
  const band = [...onScreen, reading].filter((index) => index >= 0)
  const first = Math.min(...band)
  const last = Math.max(...band)

  return (index) => {
    const outside = band.length === 0 ? Number.POSITIVE_INFINITY : Math.max(first - index, index - last, 0)
    return Math.max(2 - outside, peak(index, reading), peak(index, pointer), 0)
  }
}

function peak(index: number, centre: number): number {
  return centre < 0 ? 0 : 3 - Math.abs(index - centre)
}
