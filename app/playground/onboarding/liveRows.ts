/*
 * Explains for the playground why an onboarding lesson can or cannot be offered now. liveRows
 * gathers facts about a lesson from the engine state, and isOfferable, waitReason and
 * requirementsOf read those same facts, so verdict, text and checklist rest on one snapshot.
 * nextUp then picks one lesson from the finished rows. The functions compute from the state they
 * are given and from the lesson catalogue, and write nothing to the ledger.
 */
import type { CoachMarkAnchorId } from '@/foundation/overlays/coachMarkAnchors'
import {
  type JourneyLesson,
  ONBOARDING_JOURNEYS,
  type OnboardingSignals,
  passesGate,
} from '@/onboarding/journey/journeys'
import {
  getCoachMarkEntry,
  getCoachMarkPriority,
  getCoachMarkVersion,
  isCoachMarkDisabled,
} from '@/onboarding/ledger/catalogue'
import {
  backoffSessionsLeft,
  firstUnresolvedLesson,
  isLessonExpired,
  isLessonResolved,
  missingPrerequisites,
} from '@/onboarding/ledger/lessonRules'
import type { LessonRecord, OnboardingUserRecord } from '@/onboarding/ledger/onboardingLedger'

export interface EngineState {
  hasIdentity: boolean
  user: OnboardingUserRecord | undefined
  signals: OnboardingSignals
  snoozed: ReadonlySet<string>
  testMode: boolean
  isAnchorMounted: (id: CoachMarkAnchorId) => boolean
}

export interface Requirement {
  label: string
  passes: boolean
  detail?: string
}

export type LiveRow = ReturnType<typeof liveRows>[number]
type Facts = ReturnType<typeof factsOf>

/** Whether a lesson is eligible, given a ledger and signals. Also used by the sandbox. */
export function eligibilityOf(
  lesson: JourneyLesson,
  user: OnboardingUserRecord | undefined,
  signals: OnboardingSignals,
) {
  const record = user?.lessons[lesson.key]
  return {
    lesson,
    record,
    resolved: isLessonResolved(record, getCoachMarkVersion(lesson.key)),
    missing: missingPrerequisites(lesson.key, user),
    gateOk: passesGate(lesson, signals),
    disabled: isCoachMarkDisabled(lesson.key),
  }
}

/**
 * A resolved or offerable lesson gets an empty waitReason. The waitReason function relies on being
 * skipped here, since its last line assumes that something still blocks the lesson.
 */
export function liveRows(state: EngineState) {
  return ONBOARDING_JOURNEYS.map((lesson) => {
    const facts = factsOf(lesson, state)
    const offerable = isOfferable(facts)
    return {
      ...facts,
      offerable,
      status: statusOf(facts.record),
      waitReason: facts.resolved || offerable ? '' : waitReason(facts),
      requirements: requirementsOf(facts),
    }
  })
}

/** Rows follow the journey table, but the catalogue decides who is next. */
export function nextUp(rows: LiveRow[]): JourneyLesson | undefined {
  const lessons = rows.filter(({ offerable }) => offerable).map(({ lesson }) => lesson)
  // The lowest priority number comes first. The sort works on the array made by filter and map, so
  // the caller's rows keep their order; with nothing offerable the result is undefined.
  return lessons.sort((a, b) => getCoachMarkPriority(a.key) - getCoachMarkPriority(b.key))[0]
}

/**
 * Both undefined and 0 give a dash, so a timestamp of 0 reads as no moment at all.
 */
export const formatMoment = (time: number | undefined) => (time ? new Date(time).toLocaleString() : '—')

/**
 * A missing user counts as zero sessions. laterInWalk can be true just in test mode, where one
 * lesson at a time is open: the first unresolved one.
 */
function factsOf(lesson: JourneyLesson, state: EngineState) {
  const { user, signals, testMode, hasIdentity } = state
  const eligibility = eligibilityOf(lesson, user, signals)
  return {
    ...eligibility,
    hasIdentity,
    testMode,
    sessionsLeft: backoffSessionsLeft(eligibility.record, user?.sessions ?? 0),
    maxAge: getCoachMarkEntry(lesson.key)?.maxAccountAgeDays,
    expired: isLessonExpired(lesson.key, signals.accountAgeDays),
    anchorMounted: state.isAnchorMounted(lesson.anchor),
    snoozed: state.snoozed.has(lesson.key),
    laterInWalk: testMode && lesson.key !== firstUnresolvedLesson(user),
  }
}

/**
 * Identity, the disabled flag and resolution count in both modes. Test mode then asks just for the
 * lesson's turn in the walk and passes over gate, prerequisites, backoff, expiry and snooze.
 */
function isOfferable(facts: Facts): boolean {
  if (!facts.hasIdentity || facts.disabled || facts.resolved) return false
  if (facts.testMode) return !facts.laterInWalk
  return facts.gateOk && !facts.missing.length && !facts.sessionsLeft && !facts.expired && !facts.snoozed
}

function statusOf(record: LessonRecord | undefined): string {
  if (!record) return 'unseen'
  if (record.status === 'done') return 'done'
  if (record.status === 'skip') return 'skipped'
  // Steps are stored from 0 and shown from 1: a stored 2 reads as step 3, and a missing step as
  // step 1.
  if (record.status === 'quit') return `quit @ step ${(record.step ?? 0) + 1}`
  return `shown ${record.shown}×`
}

/**
 * The first match wins, so a lesson with several obstacles names one. Backoff needs no test of its
 * own: once the earlier checks have not matched, it is the last condition of isOfferable left to
 * block an unresolved lesson.
 */
function waitReason(facts: Facts): string {
  if (facts.disabled) return 'disabled · parked in the registry until its trigger is reworked'
  if (!facts.hasIdentity) return 'waits · anonymous'
  if (facts.snoozed && !facts.testMode) {
    return 'snoozed · dismissed by an outside click; retries next session — or re-arm now'
  }
  if (facts.laterInWalk) return 'waits · later in the walk (test mode is strictly ordered)'
  if (facts.expired) return `expired · account older than ${facts.maxAge}d (test mode bypasses)`
  if (facts.missing.length) return `waits · ${facts.missing.join(', ')}`
  if (!facts.gateOk) return 'waits · gate fails against live signals'
  const sessions = facts.sessionsLeft === 1 ? '1 more session' : `${facts.sessionsLeft} more sessions`
  return `waits · backoff — shown ${facts.record?.shown}×, retries in ${sessions}; or re-arm now`
}

/**
 * The checklist reports single conditions, not the verdict: in test mode a failed gate still shows
 * as failed on an offerable lesson, and the anchor is listed although isOfferable ignores it.
 */
function requirementsOf(facts: Facts): Requirement[] {
  const { lesson, hasIdentity, anchorMounted, sessionsLeft, maxAge } = facts
  const required = getCoachMarkEntry(lesson.key)?.requires ?? []
  const items: Requirement[] = [
    { label: 'signed in', passes: hasIdentity, detail: hasIdentity ? undefined : 'lessons teach a person' },
    {
      label: `anchor ⚓ ${lesson.anchor}`,
      passes: anchorMounted,
      detail: anchorMounted ? 'on this page' : 'open the page that carries it',
    },
    ...required.map((key) => ({ label: `after ${key}`, passes: !facts.missing.includes(key) })),
  ]
  if (lesson.gate) items.push({ label: lesson.gateLabel ?? 'truth gate', passes: facts.gateOk })
  if (maxAge !== undefined) items.push({ label: `account younger than ${maxAge}d`, passes: !facts.expired })
  if (facts.record?.shown) {
    const detail = sessionsLeft ? `${sessionsLeft} more session(s)` : undefined
    items.push({ label: 'retry backoff elapsed', passes: !sessionsLeft, detail })
  }
  if (facts.snoozed) {
    items.push({
      label: 'not snoozed',
      passes: facts.testMode,
      detail: 'outside click parked it this session',
    })
  }
  return items
}
