export interface SwipeSample {
  distance: number
  /** The event's own time: a busy page hears of a move late. */
  time: number
}

const FLICK_PX_PER_MS = 0.3
const FLICK_WINDOW_MS = 100

/** Pixels per millisecond just before the finger lifted; 0 if it rested. */
export function swipePace(samples: SwipeSample[], endTime: number) {
  const recent = samples.filter(({ time }) => endTime - time <= FLICK_WINDOW_MS)
  const first = recent[0]
  const last = recent.at(-1)
  return first && last && last.time > first.time
    ? (last.distance - first.distance) / (last.time - first.time)
    : 0
}

/** A flick decides by its direction, a slow drag by where it ended. Distances count toward the open state. */
export function swipeEndsOpen(samples: SwipeSample[], endTime: number, progress: number) {
  const pace = swipePace(samples, endTime)
  return Math.abs(pace) >= FLICK_PX_PER_MS ? pace > 0 : progress >= 0.5
}
