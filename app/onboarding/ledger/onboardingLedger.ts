import type { CoachMarkCatalogEntry } from './catalogue'

export type OnboardingAct = 'mention' | 'slash' | 'attach'
/** `quit`: a tour was closed midway, and resumes there. */
export type LessonStatus = 'done' | 'skip' | 'quit'

export interface LessonRecord {
  shown: number
  shownAtSession: number
  status?: LessonStatus
  /** The catalogue's version at the last status change. */
  v?: number
  at?: number
  step?: number
  snoozes?: number
}

export interface OnboardingUserRecord {
  startedAt: number
  sessions: number
  lastShownAt: number
  acts: Partial<Record<OnboardingAct, number>>
  lessons: Partial<Record<string, LessonRecord>>
}

/** All functions return the same object when nothing changes, so that callers can skip the write. */
export interface OnboardingLedger {
  v: 1
  users: Record<string, OnboardingUserRecord>
}

export const ONBOARDING_STORAGE_KEY = 'ombrix:onboarding'
export const ONBOARDING_ACT_CAP = 5
const ONBOARDING_MAX_USERS = 5

export const createOnboardingLedger = (): OnboardingLedger => ({ v: 1, users: {} })

export const getOnboardingUser = (ledger: OnboardingLedger, uid: string) =>
  uid ? ledger.users[uid] : undefined

export function countOnboardingSession(ledger: OnboardingLedger, uid: string, now: number) {
  return changeUser(ledger, uid, now, (user) => ({ sessions: user.sessions + 1 }))
}

export function recordOnboardingAct(ledger: OnboardingLedger, uid: string, act: OnboardingAct) {
  return changeUser(ledger, uid, Date.now(), ({ acts }) => ({
    acts: { ...acts, [act]: (acts[act] ?? 0) + 1 },
  }))
}

export function recordLessonShown(ledger: OnboardingLedger, uid: string, key: string, now: number) {
  if (!key) return ledger
  const stamped = changeUser(ledger, uid, now, () => ({ lastShownAt: now }))
  return changeLesson(stamped, uid, key, now, ({ shown }, { sessions }) => ({
    shown: shown + 1,
    shownAtSession: sessions,
  }))
}

export function setLessonStatus(
  ledger: OnboardingLedger,
  uid: string,
  key: string,
  status: LessonStatus,
  version: number,
  now: number,
  step?: number,
) {
  const known = getOnboardingUser(ledger, uid)?.lessons[key]
  if (known?.status === status && known.step === step && (known.v ?? 0) >= version) return ledger
  return changeLesson(ledger, uid, key, now, () => ({ status, v: version, at: now, step }))
}

export function skipAllLessonRecords(
  ledger: OnboardingLedger,
  uid: string,
  lessons: readonly CoachMarkCatalogEntry[],
  now: number,
) {
  return lessons.reduce(
    (next, { key, version }) => setLessonStatus(next, uid, key, 'skip', version, now),
    ledger,
  )
}

export function incrementLessonSnooze(ledger: OnboardingLedger, uid: string, key: string, now: number) {
  return changeLesson(ledger, uid, key, now, ({ snoozes = 0 }) => ({ snoozes: snoozes + 1 }))
}

export const getLessonSnoozeCount = (ledger: OnboardingLedger, uid: string, key: string) =>
  getOnboardingUser(ledger, uid)?.lessons[key]?.snoozes ?? 0

export function removeOnboardingUser(ledger: OnboardingLedger, uid: string): OnboardingLedger {
  const { [uid]: removed, ...users } = ledger.users
  return removed ? { v: 1, users } : ledger
}

export function removeLessonRecord(ledger: OnboardingLedger, uid: string, key: string) {
  const user = getOnboardingUser(ledger, uid)
  if (!user) return ledger
  const { [key]: removed, ...lessons } = user.lessons
  return removed ? putOnboardingUser(ledger, uid, { ...user, lessons }) : ledger
}

function changeLesson(
  ledger: OnboardingLedger,
  uid: string,
  key: string,
  now: number,
  change: (record: LessonRecord, user: OnboardingUserRecord) => Partial<LessonRecord>,
) {
  if (!key) return ledger
  return changeUser(ledger, uid, now, (user) => {
    const record = user.lessons[key] ?? { shown: 0, shownAtSession: 0 }
    return { lessons: { ...user.lessons, [key]: { ...record, ...change(record, user) } } }
  })
}

function changeUser(
  ledger: OnboardingLedger,
  uid: string,
  now: number,
  change: (user: OnboardingUserRecord) => Partial<OnboardingUserRecord>,
) {
  if (!uid) return ledger
  const user = getOnboardingUser(ledger, uid) ?? createOnboardingUserRecord(now)
  return putOnboardingUser(ledger, uid, { ...user, ...change(user) })
}

function createOnboardingUserRecord(now: number): OnboardingUserRecord {
  return { startedAt: now, sessions: 0, lastShownAt: 0, acts: {}, lessons: {} }
}

/** Keeps the written user and the most recently active others. */
function putOnboardingUser(
  ledger: OnboardingLedger,
  uid: string,
  record: OnboardingUserRecord,
): OnboardingLedger {
  const users = { ...ledger.users, [uid]: record }
  const activity = (id: string) => users[id]!.lastShownAt || users[id]!.startedAt
  const others = Object.keys(users).filter((id) => id !== uid)
  others.sort((a, b) => activity(b) - activity(a))
  for (const id of others.slice(ONBOARDING_MAX_USERS - 1)) delete users[id]
  return { v: 1, users }
}
