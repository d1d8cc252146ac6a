export interface SwipeSample {
  distance: number
  /** The event's time stamp, since a busy page handles it late. */
  time: number
}

const FLICK_PX_PER_MS = 0.3
const FLICK_WINDOW_MS = 100

/** Velocity in px/ms at release; 0 if the finger rested. */
export function swipePace(samples: SwipeSample[], endTime: number) {
  const recent = samples.filter(({ time }) => endTime - time <= FLICK_WINDOW_MS)
  const first = recent[0]
  const last = recent.at(-1)
  return first && last && last.time > first.time
    ? (last.distance - first.distance) / (last.time - first.time)
    : 0
}

/** Fast swipes decide by direction, slow drags by position. Distances are positive towards open. */
export function swipeEndsOpen(samples: SwipeSample[], endTime: number, progress: number) {
  const pace = swipePace(samples, endTime)
  return Math.abs(pace) >= FLICK_PX_PER_MS ? pace > 0 : progress >= 0.5
}
