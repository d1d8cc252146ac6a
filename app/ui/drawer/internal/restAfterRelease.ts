/** Distances in px from fully open, towards the edge where the drawer closes. */
export interface Release {
  offset: number
  /** px per ms, positive towards closing. */
  velocity: number
  size: number
  /** Where the drawer may rest; the first is the most open. */
  rests: number[]
  /** The share of its visible part that must be pulled away to close it. */
  closeThreshold: number
  canClose: boolean
}

const FLICK = 0.4
/** A slow release counts as if the finger had moved on for this long. */
const MOMENTUM_MS = 120

/** The resting place nearest to where the movement was heading, or `closed`. */
export function restAfterRelease({ offset, velocity, size, rests, closeThreshold, canClose }: Release) {
  const heading = offset + velocity * MOMENTUM_MS
  const lowest = Math.max(...rests)
  const isPulledAway =
    velocity > FLICK || (velocity > -FLICK && offset - lowest > (size - lowest) * closeThreshold)
  if (canClose && offset > lowest && isPulledAway) return 'closed'
  return rests.reduce((best, rest) => (Math.abs(rest - heading) < Math.abs(best - heading) ? rest : best))
}
