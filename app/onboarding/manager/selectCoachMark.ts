/*
 * Chooses which eligible mark opens now, or the earliest time at which asking again could give
 * another answer. It keeps no state: the scheduler passes in the clock values and acts on the
 * result. A running cooldown blocks everything; after it, marks are tried in order of priority.
 */
import { type CoachMarkKey, getCoachMarkPriority, isLessonKey } from '../ledger/catalogue'
import { type OnboardingPacing, pacingAllowsLesson } from '../ledger/pacing'

export interface EligibleMark {
  key: CoachMarkKey
  /** Its delay has passed. */
  isReady: boolean
  /** Minimum time after the previous mark. */
  gapMs?: number
}

export interface Timing {
  now: number
  bootAt: number
  lastHiddenAt: number
  cooldownUntil: number
  shownThisSession: number
  pacing: OnboardingPacing
  testMode: boolean
}

/** The mark to open, or when to check again. */
export function selectCoachMark(
  marks: EligibleMark[],
  timing: Timing,
): { open?: CoachMarkKey; retryAt?: number } {
  const { now, bootAt, lastHiddenAt, cooldownUntil, shownThisSession, pacing, testMode } = timing
  if (cooldownUntil > now) return { retryAt: cooldownUntil }

  // Copied because `sort` works in place. Lower numbers come first.
  const byPriority = [...marks].sort((a, b) => getCoachMarkPriority(a.key) - getCoachMarkPriority(b.key))
  const warmUpEnd = bootAt + pacing.warmUpMs
  const wakeUps: number[] = []
  let isEarlierLessonDelayed = false

  for (const { key, isReady, gapMs = 0 } of byPriority) {
    if (!isLessonKey(key)) {
      // Tips are exempt from the warm-up and the session cap.
      if (isReady) return { open: key }
      continue
    }
    // Once set, it holds back all later lessons, while the loop still looks for a ready tip.
    isEarlierLessonDelayed ||= !isReady
    if (isEarlierLessonDelayed) continue
    if (testMode) return { open: key }
    if (!pacingAllowsLesson(now, bootAt, shownThisSession, pacing)) {
      if (warmUpEnd > now) wakeUps.push(warmUpEnd)
    } else if (lastHiddenAt + gapMs > now) wakeUps.push(lastHiddenAt + gapMs)
    else return { open: key }
  }
  // An empty result means that time alone changes nothing, as when the cap is reached.
  return wakeUps.length ? { retryAt: Math.min(...wakeUps) } : {}
}
