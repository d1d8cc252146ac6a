/**
 * Keeps the shape of the drift statistics and turns them into what a display needs: a status label
 * with its colour class, and an SVG path through the recent drifts. One list of causes yields both
 * the `DriftCause` type and the zeroed counters, so a new cause needs adding only there.
 */
const CAUSES = [
  'prepend',
  'append',
  'measure',
  'renderer-growth',
  'follow',
  'restore',
  'jump',
  'reflow',
  'unknown',
] as const

export type DriftCause = (typeof CAUSES)[number]

export interface DriftStats {
  samples: number
  /** Frames without requested movement. */
  scored: number
  /** Scored frames whose drift exceeded the threshold. */
  red: number
  worst: number
  cumulative: number
  causes: Record<DriftCause, number>
  worstPinnedGap: number
  pinnedViolations: number
  /** The signed drifts of the last scored frames. */
  recent: number[]
}

export const PIN_TOLERANCE_PX = 1
const RECENT_SIZE = 120

export function emptyStats(): DriftStats {
  return {
    samples: 0,
    scored: 0,
    red: 0,
    worst: 0,
    cumulative: 0,
    causes: Object.fromEntries(CAUSES.map((cause) => [cause, 0])) as DriftStats['causes'],
    worstPinnedGap: 0,
    pinnedViolations: 0,
    recent: Array(RECENT_SIZE).fill(0),
  }
}

export function driftStatus({ scored, red, pinnedViolations }: DriftStats) {
  if (scored === 0) return { label: 'no data', tone: 'text-ink-3' }
  if (red > 0) return { label: `${red} red`, tone: 'text-coral-text' }
  if (pinnedViolations > 0) return { label: 'pin violated', tone: 'text-amber' }
  return { label: 'clean', tone: 'text-green' }
}

/** A path through a box of 100 by 32 whose middle line is zero. */
export function sparklinePath(values: number[]): string {
  // The floor of 1 avoids a division by zero when all values are zero, and keeps drifts below a
  // pixel small: a lone 0.5 is drawn at 16 - 0.5 * 14 = 9, not at 2.
  const largest = Math.max(1, ...values.map(Math.abs))
  const step = 100 / Math.max(1, values.length - 1)
  const points = values.map(
    (value, index) => `${(index * step).toFixed(2)},${(16 - (value / largest) * 14).toFixed(2)}`,
  )
  return points.length > 0 ? `M${points.join('L')}` : ''
}
