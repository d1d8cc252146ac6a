/*
 * Checks the prompt rules with fixed times instead of a clock, since the functions take `now` as
 * an argument. Stored ledgers go through `readUpdateLedger` first where a case needs odd values.
 */
import { expect, test } from 'vitest'
import {
  DAY_MS,
  markUpdateOpened,
  markUpdateSkipped,
  readUpdateLedger,
  shouldPromptUpdate,
} from './updateLedger'

const offer = { build: '42', version: null }
/**
 * Far enough from 0 that a missing `openedAt`, read as 0, isn't within the quiet day, and a boot
 * at 0 is long past its warm-up.
 */
const THEN = 100 * DAY_MS

// 2.9 skips count as two, hence 7 days, and priority 3 with 29 days is one short of urgent on both
// counts. In the last row the 12-hour cooldown surrounds a time one day ahead, so it ends after
// 1.5 days.
test.each([
  ['never skipped', {}, {}, 0.5],
  ['never skipped, urgent', {}, { priority: 5 }, 0.5],
  ['skipped once', { skips: 1 }, {}, 3],
  ['skipped 2.9 times', { skips: 2.9 }, { priority: 3, stalenessDays: 29 }, 7],
  ['skipped five times', { skips: 5 }, {}, 14],
  ['skipped, high priority', { skips: 5 }, { priority: 4 }, 1],
  ['skipped, stale', { skips: 5 }, { stalenessDays: 30 }, 1],
  ['started but not installed', { openedAt: THEN }, {}, 1],
  ['a clock that was set back', { promptedAt: THEN + DAY_MS }, {}, 1.5],
])('%s: %j and %j keep quiet for %d days', (_, stored, urgency, days) => {
  const ledger = readUpdateLedger({ build: '42', promptedAt: THEN, ...stored })
  const asksAt = (now: number) => shouldPromptUpdate(now, 0, { ...offer, ...urgency }, ledger)
  // Tests both sides of the limit: quiet one millisecond before it, asking exactly on it.
  expect([asksAt(THEN + days * DAY_MS - 1), asksAt(THEN + days * DAY_MS)]).toEqual([false, true])
})

test('a clock that was a year ahead doesn’t silence the question for a year', () => {
  const ledger = markUpdateOpened(null, '42', THEN + 365 * DAY_MS)
  expect(shouldPromptUpdate(THEN, 0, offer, ledger)).toBe(true)
})

test('another build waits only for the warm-up', () => {
  const ledger = markUpdateSkipped(null, '41', THEN)
  expect(shouldPromptUpdate(THEN + 11_999, THEN, offer, ledger)).toBe(false)
  expect(shouldPromptUpdate(THEN + 12_000, THEN, offer, ledger)).toBe(true)
})

test('skips add up per build, and a skip forgets that the update was started', () => {
  // The first skip gives 1 and opening keeps it, so the next skip gives 2 and drops `openedAt`.
  const opened = markUpdateOpened(markUpdateSkipped(null, '41', 1), '41', 2)
  expect(markUpdateSkipped(opened, '41', 3)).toEqual({ v: 1, build: '41', promptedAt: 3, skips: 2 })
  expect(markUpdateSkipped(opened, '42', 3).skips).toBe(1)
})

test('a ledger of the wrong form is mended or ignored', () => {
  for (const stored of ['text', 7, null, [], { build: ' ' }, { build: 42 }])
    expect(readUpdateLedger(stored)).toBeNull()
  // The text '2' converts to a number; 'soon' and -1 fall to 0, and an `openedAt` of 0 is left
  // out.
  expect(readUpdateLedger({ build: ' 42 ', promptedAt: 'soon', skips: '2', openedAt: -1 })).toEqual({
    v: 1,
    build: '42',
    promptedAt: 0,
    skips: 2,
  })
})
