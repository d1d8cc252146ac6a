import { type Ref, ref, shallowRef, watch } from 'vue'
import { useAnnouncements } from '@/foundation/overlays/announcements'
import { type CoachMarkKey, isLessonKey } from '../ledger/catalogue'
import { COACH_MARK_GAP_MS, type OnboardingPacing } from '../ledger/pacing'
import { selectCoachMark } from './selectCoachMark'

export interface CoachMarkRegistration {
  eligible: Readonly<Ref<boolean>>
  /** Its delay has passed while it was eligible. */
  ready: Readonly<Ref<boolean>>
  gapMs?: number
}

interface SchedulerOptions {
  pacing: Readonly<Ref<OnboardingPacing>>
  testMode: Readonly<Ref<boolean>>
  isSuppressed: Readonly<Ref<boolean>>
  onOpen: (key: CoachMarkKey) => void
  onHide: () => void
}

const COACH_MARK_TEST_GAP_MS = 1500
/** Timers may fire a little early. */
const TIMER_SLACK_MS = 10
/** `setTimeout` fires at once beyond this. */
const LONGEST_TIMEOUT_MS = 2 ** 31 - 1
const BANNER_SLACK_MS = 100
const BUSY_RECHECK_MS = 1000

const OPENED_TRIGGER = '[aria-haspopup][aria-expanded="true"]'

/** A mark would cover the form or menu, such as a new folder's or the list of workspaces. */
const isBusy = () => !!document.activeElement?.matches(`input, textarea, form *, ${OPENED_TRIGGER}`)

/** Opens one mark at a time, and handles all timing: warm-up, gaps and the limit per session. */
export function createScheduler({ pacing, testMode, isSuppressed, onOpen, onHide }: SchedulerOptions) {
  const announcements = useAnnouncements()
  const registry = new Map<CoachMarkKey, CoachMarkRegistration>()
  const activeKey = shallowRef<CoachMarkKey | null>(null)
  const shownThisSession = ref(0)
  const clock = { bootAt: Date.now(), lastHiddenAt: 0, cooldownUntil: 0 }
  let timer: ReturnType<typeof setTimeout> | undefined

  function evaluate() {
    clearTimeout(timer)
    if (activeKey.value || isSuppressed.value) return
    const now = Date.now()
    const marks = [...registry]
      .filter(([, { eligible }]) => eligible.value)
      .map(([key, { ready, gapMs }]) => ({ key, gapMs, isReady: ready.value }))
    const { open, retryAt } = selectCoachMark(marks, {
      ...clock,
      now,
      shownThisSession: shownThisSession.value,
      pacing: pacing.value,
      testMode: testMode.value,
    })
    if (open && !isBusy()) return show(open)
    const nextAt = open ? now + BUSY_RECHECK_MS : retryAt
    if (nextAt) timer = setTimeout(evaluate, Math.min(nextAt - now + TIMER_SLACK_MS, LONGEST_TIMEOUT_MS))
  }

  function show(key: CoachMarkKey) {
    // Set before recording, since only the active lesson is exempt from its own backoff.
    activeKey.value = key
    if (isLessonKey(key)) shownThisSession.value++
    announcements.hold()
    onOpen(key)
  }

  function hide() {
    if (!activeKey.value) return
    const gapMs = testMode.value ? COACH_MARK_TEST_GAP_MS : pacing.value.gapMs
    clock.lastHiddenAt = Date.now()
    clock.cooldownUntil = clock.lastHiddenAt + gapMs
    activeKey.value = null
    announcements.release(gapMs + BANNER_SLACK_MS)
    onHide()
    evaluate()
  }

  function interrupt(key: CoachMarkKey) {
    if (activeKey.value === key) hide()
  }

  function endCooldownBy(time: number) {
    clock.cooldownUntil = Math.min(clock.cooldownUntil, time)
    evaluate()
  }

  watch(isSuppressed, (suppressed) => (suppressed ? hide() : evaluate()))
  watch(testMode, () => endCooldownBy(0))

  return {
    activeKey,
    shownThisSession,
    evaluate,
    hide,
    interrupt,
    endCooldownBy,
    /** Returns the function that unregisters it. */
    register(key: CoachMarkKey, registration: CoachMarkRegistration) {
      registry.set(key, registration)
      return () => {
        // The next page may already have registered the same key.
        if (registry.get(key) !== registration) return
        registry.delete(key)
        interrupt(key)
      }
    },
    /** Marks of earlier sessions count too. */
    rememberMarkAt(time: number) {
      clock.lastHiddenAt = Math.max(clock.lastHiddenAt, time)
      clock.cooldownUntil = Math.max(clock.cooldownUntil, time + COACH_MARK_GAP_MS)
    },
    clearGaps() {
      clock.lastHiddenAt = 0
      endCooldownBy(0)
    },
    inspect() {
      const now = Date.now()
      const keys = [...registry.keys()]
      return {
        registeredLessons: keys.filter(isLessonKey).length,
        ready: keys.filter((key) => registry.get(key)?.ready.value),
        activeKey: activeKey.value,
        suppressed: isSuppressed.value,
        cooldownMs: Math.max(0, clock.cooldownUntil - now),
        sinceHideMs: Math.max(0, now - clock.lastHiddenAt),
        warmUpMs: Math.max(0, clock.bootAt + pacing.value.warmUpMs - now),
        shownThisSession: shownThisSession.value,
        testMode: testMode.value,
        pacing: pacing.value,
      }
    },
  }
}
