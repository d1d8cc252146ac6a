/*
 * Joins three stored records (tips, lessons per user, pacing) to the scheduler, and answers
 * through `isWanted` whether a mark may still be offered. When the scheduler opens a mark,
 * `onOpen` records and reports it; the outcome then comes back through `markSeen`, `resolveLesson`
 * or `snooze`. Those write the ledger or the snoozed set first and call the scheduler last,
 * because closing a mark evaluates the next one at once. Tips belong to the browser profile and
 * work without a user, while lessons need a uid.
 */
import { computed, type Ref, ref, shallowRef, watch } from 'vue'
import {
  type CoachMarkKey,
  getCoachMarkVersion,
  isCoachMarkDisabled,
  isLessonKey,
  ONBOARDING_LESSONS,
} from '../ledger/catalogue'
import {
  daysSince,
  firstUnresolvedLesson,
  isLessonBackoffElapsed,
  isLessonExpired,
  isLessonResolved,
  missingPrerequisites,
} from '../ledger/lessonRules'
import * as lessons from '../ledger/onboardingLedger'
import { createDefaultPacing, ONBOARDING_PACING_STORAGE_KEY, type OnboardingPacing } from '../ledger/pacing'
import { normalizePacing, readOnboardingLedger, readTipLedger } from '../ledger/readStored'
import * as tips from '../ledger/tipLedger'
import { useStoredRecord } from '../ledger/useStoredRecord'
import { createScheduler } from './createScheduler'
import { isCoachMarkSuppressed, type OpenSurfaces } from './suppression'

interface ManagerOptions {
  user: Readonly<Ref<{ uid: string; createdAt?: Date | string } | undefined>>
  surfaces: Readonly<Ref<OpenSurfaces>>
  track: (event: string, properties: Record<string, unknown>) => void
}

export type CoachMarkManager = ReturnType<typeof createCoachMarkManager>

/** The second snooze acknowledges a mark for good. */
const LAST_SNOOZE = 2

/** Decides which marks are eligible and records their outcome. The scheduler decides when they open. */
export function createCoachMarkManager({ user, surfaces, track }: ManagerOptions) {
  const tipLedger = useStoredRecord(tips.TIP_LEDGER_STORAGE_KEY, readTipLedger)
  const ledger = useStoredRecord(lessons.ONBOARDING_STORAGE_KEY, readOnboardingLedger)
  const pacing = useStoredRecord(ONBOARDING_PACING_STORAGE_KEY, normalizePacing)
  // Empty while nobody is signed in, which `mayOffer` takes as a reason to refuse lessons.
  const uid = computed(() => user.value?.uid ?? '')
  const userRecord = computed(() => lessons.getOnboardingUser(ledger.value, uid.value))
  const accountAgeDays = computed(() => daysSince(user.value?.createdAt, Date.now()))
  // Held in memory, unlike the snooze counts in the ledgers, so a snoozed mark can return at the
  // next start. Replace the set to change it: a shallow ref does not notice `add`.
  const snoozed = shallowRef<ReadonlySet<CoachMarkKey>>(new Set())
  const testMode = ref(false)
  const overlayDriven = ref(false)
  const typedChars = ref(0)
  // The user whose session was counted last. Signing out leaves it alone, so the same user signing
  // in again adds no session.
  let countedUid = ''

  const scheduler = createScheduler({
    pacing,
    testMode,
    isSuppressed: computed(() =>
      isCoachMarkSuppressed({ ...surfaces.value, overlayDriven: overlayDriven.value }),
    ),
    onOpen(key) {
      if (isLessonKey(key)) ledger.value = lessons.recordLessonShown(ledger.value, uid.value, key, Date.now())
      report('coachmark_shown', key)
    },
    onHide() {
      // The exemption lasts for one mark. Left on, it would let the next mark open over an overlay
      // that the tour did not open.
      overlayDriven.value = false
    },
  })

  const lessonRecord = (key: CoachMarkKey) => userRecord.value?.lessons[key]

  function report(event: string, key: CoachMarkKey, details: Record<string, unknown> = {}) {
    track(event, { key, kind: isLessonKey(key) ? 'lesson' : 'tip', ...details })
  }

  function isAcknowledged(key: CoachMarkKey) {
    const version = getCoachMarkVersion(key)
    return isLessonKey(key)
      ? isLessonResolved(lessonRecord(key), version)
      : tips.isTipSeen(tipLedger.value, key, version)
  }

  function mayOffer(key: CoachMarkKey) {
    if (!isLessonKey(key)) return true
    if (!uid.value || isCoachMarkDisabled(key)) return false
    // Comes before expiry, prerequisites and backoff, so test mode skips all three and offers one
    // lesson at a time.
    if (testMode.value) return key === firstUnresolvedLesson(userRecord.value)
    if (isLessonExpired(key, accountAgeDays.value)) return false
    if (missingPrerequisites(key, userRecord.value).length) return false
    const sessions = userRecord.value?.sessions ?? 0
    // Recording that a lesson was shown can restart its backoff. Without the exemption for the
    // active key, the lesson would become ineligible and close as soon as it opened.
    return key === scheduler.activeKey.value || isLessonBackoffElapsed(lessonRecord(key), sessions)
  }

  function resolveLesson(key: CoachMarkKey, status: lessons.LessonStatus, step?: number) {
    const version = getCoachMarkVersion(key)
    ledger.value = lessons.setLessonStatus(ledger.value, uid.value, key, status, version, Date.now(), step)
    const event = status === 'done' ? 'coachmark_completed' : 'coachmark_dismissed'
    report(event, key, step === undefined ? { status } : { status, step })
    // Must follow the ledger write. With a gap of 0, closing evaluates immediately while `ready`
    // is still true, and an unresolved lesson would open again.
    scheduler.interrupt(key)
  }

  function markSeen(key: CoachMarkKey) {
    if (isLessonKey(key)) return resolveLesson(key, 'done')
    tipLedger.value = tips.markTipSeen(tipLedger.value, key, getCoachMarkVersion(key), Date.now())
    report('coachmark_completed', key)
    scheduler.interrupt(key)
  }

  function skipAllLessons() {
    if (!uid.value) return
    ledger.value = lessons.skipAllLessonRecords(ledger.value, uid.value, ONBOARDING_LESSONS, Date.now())
    track('coachmark_dismissed', { key: 'journey.*', kind: 'lesson', status: 'skip-all' })
    // Comes last for the same reason: the skipped lessons must already be ineligible when `hide`
    // evaluates.
    scheduler.hide()
  }

  // Stores one more snooze and returns the new total, read back from the ledger that was just
  // assigned.
  function countSnooze(key: CoachMarkKey): number {
    if (isLessonKey(key)) {
      ledger.value = lessons.incrementLessonSnooze(ledger.value, uid.value, key, Date.now())
      return lessons.getLessonSnoozeCount(ledger.value, uid.value, key)
    }
    tipLedger.value = tips.incrementTipSnooze(tipLedger.value, key)
    return tips.getTipSnoozeCount(tipLedger.value, key)
  }

  // With a limit of 2, the first snooze hides the mark for this run. The second, perhaps in a
  // later run, reports 'snooze-exhausted' with count 2 and then goes through `markSeen`, so a
  // completion is reported as well.
  function snooze(key: CoachMarkKey) {
    if (isLessonKey(key) && !uid.value) return
    const count = countSnooze(key)
    const isExhausted = count >= LAST_SNOOZE
    report('coachmark_dismissed', key, { status: isExhausted ? 'snooze-exhausted' : 'snooze', count })
    if (isExhausted) return markSeen(key)
    snoozed.value = new Set([...snoozed.value, key])
    scheduler.interrupt(key)
  }

  // Lets a cleared mark be offered again in this run. `clearGaps` also evaluates, so the set has
  // to be updated before it.
  function rearm(key: CoachMarkKey) {
    snoozed.value = new Set([...snoozed.value].filter((other) => other !== key))
    scheduler.clearGaps()
  }

  /** A session is one app start per user. */
  function countSession() {
    if (!uid.value || uid.value === countedUid) return
    countedUid = uid.value
    ledger.value = lessons.countOnboardingSession(ledger.value, uid.value, Date.now())
    // The user's last lesson may have been shown moments before this start, so its gap is restored
    // before evaluating.
    scheduler.rememberMarkAt(userRecord.value?.lastShownAt ?? 0)
    scheduler.evaluate()
  }

  function reset() {
    if (Object.keys(tipLedger.value.seen).length) tipLedger.value = tips.createTipLedger()
    ledger.value = lessons.removeOnboardingUser(ledger.value, uid.value)
    snoozed.value = new Set()
    scheduler.shownThisSession.value = 0
    // Without this, `countSession` would return early for the same user, and the removed record
    // would not get its first session.
    countedUid = ''
    countSession()
    scheduler.clearGaps()
  }

  // A tip acknowledged 500 ms before this start keeps the next mark closed for another 1500 ms.
  scheduler.rememberMarkAt(tips.getLastTipSeenAt(tipLedger.value))
  // Runs synchronously so that the session is counted before the marks' own watchers react to the
  // new user.
  watch(uid, countSession, { immediate: true, flush: 'sync' })

  return {
    scheduler,
    activeKey: scheduler.activeKey,
    lessonUid: uid,
    onboardingLedger: ledger,
    tipLedger,
    userRecord,
    accountAgeDays,
    pacing,
    snoozed,
    testMode,
    overlayDriven,
    typedChars,
    lessonRecord,
    /** False once it was acknowledged, also in another window, which closes it here. */
    isWanted: (key: CoachMarkKey) =>
      !isAcknowledged(key) && mayOffer(key) && (testMode.value || !snoozed.value.has(key)),
    markSeen,
    resolveLesson,
    skipAllLessons,
    snooze,
    reset,
    inspect: () => ({ ...scheduler.inspect(), snoozedCount: snoozed.value.size }),
    recordAct(act: lessons.OnboardingAct) {
      // At the cap the ledger is left as it is, which saves a write for each further act.
      if ((userRecord.value?.acts[act] ?? 0) >= lessons.ONBOARDING_ACT_CAP) return
      ledger.value = lessons.recordOnboardingAct(ledger.value, uid.value, act)
    },
    recordTyping(count: number) {
      if (count > 0) typedChars.value += count
    },
    unsnoozeAll() {
      // The stored counts stay, so a mark snoozed once before is acknowledged at its next snooze.
      snoozed.value = new Set()
    },
    clearTip(key: CoachMarkKey) {
      tipLedger.value = tips.removeTipRecord(tipLedger.value, key)
      rearm(key)
    },
    clearLesson(key: CoachMarkKey) {
      ledger.value = lessons.removeLessonRecord(ledger.value, uid.value, key)
      rearm(key)
    },
    // An invalid value falls back to the default, not to the current setting. A running cooldown
    // can only get shorter: with 1500 ms left, a gap of 500 cuts it to 500, while a gap of 9000
    // leaves it at 1500.
    setPacing(change: Partial<OnboardingPacing>) {
      pacing.value = normalizePacing({ ...pacing.value, ...change })
      scheduler.endCooldownBy(Date.now() + pacing.value.gapMs)
    },
    resetPacing() {
      pacing.value = createDefaultPacing()
      scheduler.endCooldownBy(0)
    },
  }
}
