import { getCoachMarkEntry, isCoachMarkDisabled, type LessonKey, ONBOARDING_LESSONS } from './catalogue'
import type { LessonRecord, OnboardingUserRecord } from './onboardingLedger'

const LONGEST_BACKOFF_SESSIONS = 8
const DAY_MS = 86_400_000

export const isLessonFinished = (record: LessonRecord | undefined) =>
  record?.status === 'done' || record?.status === 'skip'

export const isLessonResolved = (record: LessonRecord | undefined, version: number) =>
  isLessonFinished(record) && (record?.v ?? 0) >= version

/** A lesson that was shown and left open returns after 2, then 4, then always 8 sessions. */
export function backoffSessionsLeft(record: LessonRecord | undefined, sessions: number): number {
  if (!record?.shown) return 0
  const backoff = Math.min(2 ** record.shown, LONGEST_BACKOFF_SESSIONS)
  return Math.max(0, record.shownAtSession + backoff - sessions)
}

export const isLessonBackoffElapsed = (record: LessonRecord | undefined, sessions: number) =>
  backoffSessionsLeft(record, sessions) === 0

/** Disabled lessons don't count as prerequisites. */
export function missingPrerequisites(key: string, user: OnboardingUserRecord | undefined): LessonKey[] {
  const required = getCoachMarkEntry(key)?.requires ?? []
  return required.filter((other) => !isCoachMarkDisabled(other) && !isLessonFinished(user?.lessons[other]))
}

/** The current lesson in test mode. */
export function firstUnresolvedLesson(user: OnboardingUserRecord | undefined) {
  return ONBOARDING_LESSONS.find(
    ({ key, version, disabled }) => !disabled && !isLessonResolved(user?.lessons[key], version),
  )?.key
}

export function isLessonExpired(key: string, accountAgeDays: number | null): boolean {
  const maxAge = getCoachMarkEntry(key)?.maxAccountAgeDays
  return maxAge !== undefined && (accountAgeDays ?? 0) > maxAge
}

export function daysSince(createdAt: Date | string | undefined, now: number): number | null {
  const time = new Date(createdAt ?? Number.NaN).getTime()
  return Number.isNaN(time) ? null : Math.floor((now - time) / DAY_MS)
}
