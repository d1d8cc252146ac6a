import { distanceFromEnd } from '../scroller/compensation'
import { type DriftCause, emptyStats, PIN_TOLERANCE_PX } from './driftStats'
import { trackInput } from './inputTracker'

export interface DriftRecorderHost {
  getScrollElement: () => HTMLElement | null
  getTopRowKey: () => string | null
  getItemStart: (key: string) => number | null
  getRowCount: () => number
  isHolding: () => boolean
  isPinned: () => boolean
}

interface DriftEvent {
  at: number
  /** Positive when the content moved up. */
  drift: number
  cause: DriftCause
  anchorKey: string
  scrollTop: number
  rowCount: number
}

export type DriftRecorder = ReturnType<typeof createDriftRecorder>

export const DRIFT_THRESHOLD_PX = 1
const CAUSE_WINDOW_MS = 120
const FRAMES_AFTER_WRITE = 2
const LOG_LIMIT = 2000

/** Scores on every frame how far the top row moved on screen although nobody asked it to. */
export function createDriftRecorder(getHost: () => DriftRecorderHost | null) {
  let stats = emptyStats()
  let events: DriftEvent[] = []
  let anchor: { key: string; delta: number } | null = null
  let noted: { cause: DriftCause; at: number } | null = null
  let framesToSkip = 0
  let input: ReturnType<typeof trackInput> | null = null
  let frame = 0

  function onFrame() {
    frame = requestAnimationFrame(onFrame)
    const host = getHost()
    const element = host?.getScrollElement()
    if (!host || !element) return

    stats.samples++
    const isRequested = input?.isActive() || host.isHolding()
    // Scrolling away from the end passes through the pinned range.
    if (!isRequested && host.isPinned()) scorePin(distanceFromEnd(element))
    if (framesToSkip > 0) framesToSkip--
    else if (!isRequested) scoreDrift(host, element)
    captureAnchor(host, element)
  }

  function scorePin(gap: number) {
    stats.worstPinnedGap = Math.max(stats.worstPinnedGap, gap)
    if (gap > PIN_TOLERANCE_PX) stats.pinnedViolations++
  }

  function scoreDrift(host: DriftRecorderHost, { scrollTop }: HTMLElement) {
    const start = anchor && host.getItemStart(anchor.key)
    if (!anchor || start === null) return
    const drift = scrollTop - (start + anchor.delta)
    const size = Math.abs(drift)
    stats.scored++
    stats.cumulative += size
    stats.worst = Math.max(stats.worst, size)
    stats.recent.push(drift)
    stats.recent.shift()
    if (size <= DRIFT_THRESHOLD_PX) return

    const at = performance.now()
    const cause = noted && at - noted.at <= CAUSE_WINDOW_MS ? noted.cause : 'unknown'
    stats.red++
    stats.causes[cause]++
    events.push({ at, drift, cause, anchorKey: anchor.key, scrollTop, rowCount: host.getRowCount() })
    if (events.length > LOG_LIMIT) events.shift()
  }

  function captureAnchor(host: DriftRecorderHost, element: HTMLElement) {
    const key = host.getTopRowKey()
    const start = key === null ? null : host.getItemStart(key)
    anchor = key === null || start === null ? null : { key, delta: element.scrollTop - start }
  }

  return {
    start() {
      const host = getHost()
      const element = host?.getScrollElement()
      if (input || !host || !element) return
      input = trackInput(element)
      captureAnchor(host, element)
      frame = requestAnimationFrame(onFrame)
    },
    stop() {
      cancelAnimationFrame(frame)
      input?.stop()
      input = null
    },
    reset() {
      stats = emptyStats()
      events = []
      anchor = null
      noted = null
      framesToSkip = 0
    },
    note(cause: DriftCause) {
      noted = { cause, at: performance.now() }
    },
    noteWrite() {
      framesToSkip = FRAMES_AFTER_WRITE
    },
    getStats: () => stats,
    exportJson() {
      const { recent: _recent, ...totals } = stats
      const capturedAt = new Date().toISOString()
      return JSON.stringify({ capturedAt, thresholdPx: DRIFT_THRESHOLD_PX, stats: totals, events }, null, 2)
    },
  }
}
