/** Distances are px from the fully open position, positive towards closing. */
export interface Release {
  offset: number
  /** px per ms, positive towards closing. */
  velocity: number
  size: number
  /** Snap positions, the most open first. */
  rests: number[]
  /** Fraction of the visible part that must be dragged out to close it. */
  closeThreshold: number
  canClose: boolean
}

const FLICK = 0.4
/** Extrapolates the movement by this time. */
const MOMENTUM_MS = 120

/** The snap position nearest to the projected end of the movement, or `closed`. */
export function restAfterRelease({ offset, velocity, size, rests, closeThreshold, canClose }: Release) {
  const heading = offset + velocity * MOMENTUM_MS
  const lowest = Math.max(...rests)
  const isPulledAway =
    velocity > FLICK || (velocity > -FLICK && offset - lowest > (size - lowest) * closeThreshold)
  if (canClose && offset > lowest && isPulledAway) return 'closed'
  return rests.reduce((best, rest) => (Math.abs(rest - heading) < Math.abs(best - heading) ? rest : best))
}
