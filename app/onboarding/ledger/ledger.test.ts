import { describe, expect, it } from 'vitest'
import { ONBOARDING_LESSONS } from './catalogue'
import { isLessonBackoffElapsed, isLessonResolved, missingPrerequisites } from './lessonRules'
import {
  countOnboardingSession,
  createOnboardingLedger,
  type LessonRecord,
  recordLessonShown,
  setLessonStatus,
  skipAllLessonRecords,
} from './onboardingLedger'
import { normalizePacing, readOnboardingLedger, readTipLedger } from './readStored'
import { createTipLedger, isTipSeen, markTipSeen } from './tipLedger'

const WELCOME = 'journey.welcome'

describe('the onboarding ledger', () => {
  it('drops the least recently active other user for a sixth', () => {
    let ledger = createOnboardingLedger()
    for (const [index, uid] of [...'abcde'].entries())
      ledger = countOnboardingSession(ledger, uid, 10 + index)
    ledger = recordLessonShown(ledger, 'a', WELCOME, 50)
    expect(Object.keys(countOnboardingSession(ledger, 'f', 1).users)).toEqual([...'acdef'])
  })

  it('stays the same object when nothing changes', () => {
    const ledger = setLessonStatus(createOnboardingLedger(), 'a', WELCOME, 'quit', 1, 10, 2)
    expect(setLessonStatus(ledger, 'a', WELCOME, 'quit', 1, 99, 2)).toBe(ledger)
    expect(setLessonStatus(ledger, '', WELCOME, 'done', 1, 99)).toBe(ledger)
    expect(setLessonStatus(ledger, 'a', WELCOME, 'quit', 1, 99, 3)).not.toBe(ledger)
  })

  it('forgets the step of a quit tour when everything is skipped', () => {
    const quit = setLessonStatus(createOnboardingLedger(), 'a', WELCOME, 'quit', 1, 10, 2)
    const skipped = skipAllLessonRecords(quit, 'a', ONBOARDING_LESSONS, 20).users.a!
    expect(skipped.lessons[WELCOME]).toEqual({ shown: 0, shownAtSession: 0, status: 'skip', v: 1, at: 20 })
  })

  it('lets the closing lesson open although the disabled ones never ran', () => {
    const others = ONBOARDING_LESSONS.filter(({ disabled, key }) => !disabled && key !== 'journey.closing')
    const userAfter = (lessons: typeof others) =>
      skipAllLessonRecords(createOnboardingLedger(), 'a', lessons, 1).users.a
    expect(missingPrerequisites('journey.closing', userAfter(others))).toEqual([])
    expect(missingPrerequisites('journey.closing', userAfter(others.slice(1)))).toEqual([WELCOME])
  })

  it.each([
    [1, 3, 5],
    [2, 3, 7],
    [3, 10, 18],
    [4, 10, 18],
  ])(
    'offers a lesson shown %i times, last in session %i, again in session %i',
    (shown, shownAtSession, due) => {
      expect(isLessonBackoffElapsed({ shown, shownAtSession }, due - 1)).toBe(false)
      expect(isLessonBackoffElapsed({ shown, shownAtSession }, due)).toBe(true)
    },
  )

  it.each([
    ['done', 1, true],
    ['skip', 1, true],
    ['quit', 1, false],
    ['done', 2, false],
  ] as const)('%s at version 1, against version %i: resolved is %s', (status, version, resolved) => {
    const record: LessonRecord = { shown: 1, shownAtSession: 1, status, v: 1 }
    expect(isLessonResolved(record, version)).toBe(resolved)
  })
})

it('offers a tip again at a higher version', () => {
  const ledger = markTipSeen(createTipLedger(), 'tip', 1, 10)
  expect([isTipSeen(ledger, 'tip', 1), isTipSeen(ledger, 'tip', 2)]).toEqual([true, false])
})

describe('reading what is stored', () => {
  it.each([[null], ['text'], [7], [[1]]])('takes %j for empty at every depth', (junk) => {
    expect(readOnboardingLedger(junk)).toEqual(createOnboardingLedger())
    expect(readOnboardingLedger({ users: junk })).toEqual(createOnboardingLedger())
    const { a, b, c } = readOnboardingLedger({
      users: { a: junk, b: { acts: junk, lessons: junk }, c: { lessons: { x: junk } } },
    }).users
    expect([a?.lessons, b?.acts, b?.lessons]).toEqual([{}, {}, {}])
    expect(c?.lessons.x).toEqual({ shown: 0, shownAtSession: 0 })
    expect(readTipLedger({ seen: junk, snoozes: junk })).toEqual(createTipLedger())
  })

  it('takes a step that is no number for 0, and a time in the future for now', () => {
    const stored = { users: { a: { lastShownAt: 9000, lessons: { x: { status: 'quit', step: 'two' } } } } }
    expect(readOnboardingLedger(stored, 100).users.a).toMatchObject({
      lastShownAt: 100,
      lessons: { x: { step: 0 } },
    })
    expect(readTipLedger({ seen: { x: { v: 1, at: 9000 } } }, 100).seen.x).toEqual({ v: 1, at: 100 })
  })

  it.each([
    [{ gapMs: -1, sessionCap: '6' }, [2000, 6, 5000]],
    [{ gapMs: null, sessionCap: 0, warmUpMs: 'soon' }, [0, 0, 5000]],
    [null, [2000, 4, 5000]],
  ])('normalizes the pacing %j', (stored, expected) => {
    expect(Object.values(normalizePacing(stored))).toEqual(expected)
  })
})
