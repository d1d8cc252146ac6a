/*
 * Checks the reason given for a waiting lesson and the choice of the next one. rowsOf builds an
 * engine state around a signed-in user who has finished two opening lessons, and a case overrides
 * just what it needs. Registry, gates and ledger rules are not mocked, so the expected texts also
 * depend on the real catalogue.
 */
import { expect, it } from 'vitest'
import type { OnboardingSignals } from '@/onboarding/journey/journeys'
import type { OnboardingUserRecord } from '@/onboarding/ledger/onboardingLedger'
import { type EngineState, liveRows, nextUp } from './liveRows'

const done = { shown: 1, shownAtSession: 1, status: 'done', v: 1 } as const
const signals = { conversationCount: 3, folderCount: 0, typedChars: 40, acts: {} } as OnboardingSignals

/**
 * sessions and lessons go into the user record, with extra lessons merged over the finished ones;
 * the remaining fields replace engine defaults, because state is spread last.
 */
function rowsOf({ sessions = 1, lessons = {}, ...state }: Partial<EngineState & OnboardingUserRecord>) {
  const begun = { 'journey.welcome': done, 'journey.first-answer': done }
  const user = { startedAt: 0, lastShownAt: 0, acts: {}, sessions, lessons: { ...begun, ...lessons } }
  const engine = {
    hasIdentity: true,
    snoozed: new Set<string>(),
    testMode: false,
    isAnchorMounted: () => false,
  }
  return liveRows({ ...engine, user, signals, ...state })
}

/**
 * Last shown in session 3 after two showings, the lesson comes back in session 7: two sessions
 * remain at 5, one at 6 and none at 7.
 */
const shownTwice = { 'journey.folders': { shown: 2, shownAtSession: 3 } }

it.each([
  ['folders', {}, ''],
  ['brain-map', {}, 'disabled · parked in the registry until its trigger is reworked'],
  ['folders', { hasIdentity: false }, 'waits · anonymous'],
  ['folders', { snoozed: new Set(['journey.folders']) }, expect.stringMatching(/^snoozed/)],
  ['folders', { snoozed: new Set(['journey.folders']), testMode: true }, ''],
  ['mention', { testMode: true }, 'waits · later in the walk (test mode is strictly ordered)'],
  ['search', {}, 'waits · journey.folders'],
  ['attachments', {}, 'waits · gate fails against live signals'],
  [
    'folders',
    { lessons: shownTwice, sessions: 5 },
    'waits · backoff — shown 2×, retries in 2 more sessions; or re-arm now',
  ],
  [
    'folders',
    { lessons: shownTwice, sessions: 6 },
    'waits · backoff — shown 2×, retries in 1 more session; or re-arm now',
  ],
  ['folders', { lessons: shownTwice, sessions: 7 }, ''],
])('says why %s waits: %j', (name, state, reason) => {
  expect(rowsOf(state).find(({ lesson }) => lesson.key === `journey.${name}`)?.waitReason).toEqual(reason)
})

it('takes the next lesson in the catalogue’s order, not the table’s', () => {
  // mention stands first among the offerable rows, yet folders wins on priority.
  const rows = rowsOf({})
  expect(rows.find(({ offerable }) => offerable)?.lesson.key).toBe('journey.mention')
  expect(nextUp(rows)?.key).toBe('journey.folders')
})
