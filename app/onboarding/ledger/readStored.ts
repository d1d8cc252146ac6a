/*
 * Turns whatever was parsed from storage into complete records that the rest of the code can use
 * without checks. Each reader walks down the expected shape: `fields` makes any non-object an
 * empty one, `mapFields` applies a reader to every entry, and `count` and `pastTime` repair the
 * numbers. Nothing here throws on a wrong shape, so a damaged part falls back to an empty or zero
 * value while its neighbours survive.
 */
import type { LessonRecord, LessonStatus, OnboardingLedger, OnboardingUserRecord } from './onboardingLedger'
import { createDefaultPacing, type OnboardingPacing } from './pacing'
import type { CoachMarkTipLedger } from './tipLedger'

// Validates stored records, so that no other code has to.

const STATUSES: LessonStatus[] = ['done', 'skip', 'quit']

export function readOnboardingLedger(stored: unknown, now = Date.now()): OnboardingLedger {
  return { v: 1, users: mapFields(fields(stored).users, (user) => readUser(user, now)) }
}

export function readTipLedger(stored: unknown, now = Date.now()): CoachMarkTipLedger {
  const { seen, snoozes } = fields(stored)
  return {
    seen: mapFields(seen, (tip) => ({ v: count(fields(tip).v), at: pastTime(fields(tip).at, now) })),
    snoozes: mapFields(snoozes, count),
  }
}

/**
 * Accepts numeric strings, so '3000' gives 3000. A missing, negative or non-finite value gets the
 * default of that one field.
 */
export function normalizePacing(stored: unknown): OnboardingPacing {
  const read = (name: keyof OnboardingPacing) => {
    const value = fields(stored)[name]
    // Objects are refused first, because `Number([5])` would be 5.
    const number = value && typeof value === 'object' ? Number.NaN : Number(value)
    return Number.isFinite(number) && number >= 0 ? number : createDefaultPacing()[name]
  }
  return { gapMs: read('gapMs'), sessionCap: read('sessionCap'), warmUpMs: read('warmUpMs') }
}

function readUser(stored: unknown, now: number): OnboardingUserRecord {
  const { startedAt, sessions, lastShownAt, acts, lessons } = fields(stored)
  return {
    startedAt: pastTime(startedAt, now),
    sessions: count(sessions),
    lastShownAt: pastTime(lastShownAt, now),
    acts: mapFields(acts, count),
    lessons: mapFields(lessons, (lesson) => readLesson(lesson, now)),
  }
}

function readLesson(stored: unknown, now: number): LessonRecord {
  const { shown, shownAtSession, status, v, at, step, snoozes } = fields(stored)
  // Keeps a missing field apart from a stored 0.
  const optionalCount = (value: unknown) => (value === undefined ? undefined : count(value))
  return {
    shown: count(shown),
    shownAtSession: count(shownAtSession),
    status: STATUSES.find((known) => known === status),
    v: optionalCount(v),
    at: at === undefined ? undefined : pastTime(at, now),
    step: optionalCount(step),
    snoozes: optionalCount(snoozes),
  }
}

function fields(value: unknown): Record<string, unknown> {
  // Arrays are refused too, or their indexes would be read as keys.
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {}
}

function mapFields<T>(value: unknown, read: (field: unknown) => T): Record<string, T> {
  return Object.fromEntries(Object.entries(fields(value)).map(([key, field]) => [key, read(field)]))
}

/**
 * Gives a whole number from 0 up: 2.7 becomes 2, while -3, '5' and NaN become 0.
 */
function count(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? Math.max(0, Math.floor(value)) : 0
}

/** Ignores times in the future, stored while the clock was wrong. */
function pastTime(value: unknown, now: number): number {
  return Math.min(count(value), now)
}
