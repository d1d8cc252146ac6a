export interface SwipeSample {
  /** Pixels toward the open state. */
  distance: number
  time: number
}

const FLICK_PX_PER_MS = 0.3
const FLICK_WINDOW_MS = 100

/** A flick decides by its direction, a slow drag by where it ended. */
export function swipeEndsOpen(samples: SwipeSample[], endTime: number, progress: number) {
  const recent = samples.filter(({ time }) => endTime - time <= FLICK_WINDOW_MS)
  const first = recent[0]
  const last = recent.at(-1)
  if (first && last && last.time > first.time) {
    const velocity = (last.distance - first.distance) / (last.time - first.time)
    if (Math.abs(velocity) >= FLICK_PX_PER_MS) return velocity > 0
  }
  return progress >= 0.5
}
