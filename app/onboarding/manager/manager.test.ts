// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useAnnouncements } from '@/foundation/overlays/announcements'
import type { CoachMarkKey } from '../ledger/catalogue'
import { createCoachMarkManager } from './createCoachMarkManager'
import { useCoachMark } from './useCoachMark'

// Makes every anchor count as visible, so that the tests depend on ledgers, surfaces and timing
// alone.
vi.mock('./useAnchorVisibility', () => ({ useAnchorVisibility: () => ref(true) }))

const TIP = 'chat.context-compaction'
const WELCOME = 'journey.welcome'
const FIRST_ANSWER = 'journey.first-answer'
const NOTHING_OPEN = { settingsOpen: false, modalElsewhere: false, hashOverlayOpen: false }

let scope = effectScope()
/**
 * The async variant lets promises settle between timers, so Vue's watchers run too. `pass(0)`
 * therefore just flushes pending updates.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** A new run of the application on the same storage. */
function start(...finished: CoachMarkKey[]) {
  // Stops the watchers and storage listener of the previous run and unregisters its marks. Local
  // storage is kept, which is what makes the next run a later session.
  scope.stop()
  scope = effectScope()
  const user = ref<{ uid: string } | undefined>({ uid: 'sara' })
  const surfaces = ref({ ...NOTHING_OPEN })
  const track = vi.fn()
  const manager = scope.run(() => createCoachMarkManager({ user, surfaces, track }))!
  for (const key of finished) manager.markSeen(key)
  // Drops the events caused by the finished marks, so a test sees only what happens after the
  // start.
  track.mockClear()
  const offer = (key: CoachMarkKey, options: { delay?: number; gapMs?: number } = {}) =>
    scope.run(() => useCoachMark(key, { anchor: document.body, ...options }, manager))!
  const activeAfter = (ms: number) => pass(ms).then(() => manager.activeKey.value)
  return { manager, user, surfaces, track, offer, activeAfter }
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  useAnnouncements().reset()
})
afterEach(() => {
  // Also gives `localStorage` its own `setItem` back after the test with full storage.
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('opens a tip at once, a lesson after the warm-up, and the next after its own gap', async () => {
  const { offer, activeAfter } = start()
  const tip = offer(TIP)
  const welcome = offer(WELCOME)
  offer(FIRST_ANSWER, { gapMs: 15_000 })
  expect(await activeAfter(600)).toBe(TIP)
  expect(useAnnouncements().held.value).toBe(true)
  tip.complete()
  // The time is now 4990 ms, just short of the 5000 ms warm-up. The scheduler adds 10 ms of slack
  // to its timer, so the lesson opens at 5010, within the next 20 ms.
  expect(await activeAfter(4390)).toBe(null)
  expect(await activeAfter(20)).toBe(WELCOME)
  expect(await activeAfter(60_000)).toBe(WELCOME)
  welcome.dismiss('escape')
  // The 15 s gap belongs to the waiting lesson and runs from the moment the previous mark closed.
  // It outlasts the general gap of 2 s, after which announcements are released.
  expect(await activeAfter(14_990)).toBe(null)
  expect(useAnnouncements().held.value).toBe(false)
  expect(await activeAfter(20)).toBe(FIRST_ANSWER)
})

it('keeps later lessons waiting for one in its delay, and stops at the cap without a timer', async () => {
  const { manager, offer, activeAfter } = start(WELCOME, FIRST_ANSWER)
  offer('journey.attachments')
  const folders = offer('journey.folders', { delay: 9000 })
  manager.setPacing({ sessionCap: 1 })
  // The other lesson has been ready since 600 ms, but may not overtake an eligible lesson that
  // comes earlier and is still in its delay.
  expect(await activeAfter(8990)).toBe(null)
  expect(await activeAfter(20)).toBe('journey.folders')
  folders.complete()
  expect(await activeAfter(10_000)).toBe(null)
  // With the warm-up over and the cap of 1 reached, waiting cannot help, so no further check is
  // scheduled.
  expect(vi.getTimerCount()).toBe(0)
})

it('does not reopen a finished lesson when there is no gap', async () => {
  const { manager, offer, activeAfter } = start()
  manager.setPacing({ gapMs: 0, warmUpMs: 0 })
  const welcome = offer(WELCOME)
  await pass(3000)
  welcome.complete()
  // The scheduler evaluates while closing the lesson, before the watcher has reset `ready`. Only
  // the ledger written beforehand keeps it closed, and a `shown` count of 1 proves that it did not
  // reopen briefly.
  expect(await activeAfter(0)).toBe(null)
  expect(manager.lessonRecord(WELCOME)?.shown).toBe(1)
})

// Settings close the lesson even when a tour opened them; the exemption covers the other overlays.
it.each([
  ['settingsOpen', false, null],
  ['settingsOpen', true, null],
  ['modalElsewhere', false, null],
  ['hashOverlayOpen', false, null],
  ['hashOverlayOpen', true, WELCOME],
])('%s, opened by the tour: %s, leaves %s open', async (surface, overlayDriven, expected) => {
  const { manager, surfaces, offer, activeAfter } = start()
  offer(WELCOME)
  // Long enough for the 5 s warm-up, so the lesson is open before the surface appears.
  await pass(6000)
  manager.overlayDriven.value = overlayDriven
  surfaces.value = { ...NOTHING_OPEN, [surface]: true }
  expect(await activeAfter(0)).toBe(expected)
})

it('brings an interrupted lesson back two sessions later; signing in again is no session', async () => {
  const first = start()
  first.offer(WELCOME)
  await pass(6000)
  // Signing out closes the lesson without giving it a status, so it stays unresolved and only its
  // backoff holds it back.
  first.user.value = undefined
  expect(await first.activeAfter(0)).toBe(null)
  first.user.value = { uid: 'sara' }
  expect(await first.activeAfter(60_000)).toBe(null)

  // The lesson was shown in session 1. These two starts are session 2, where it still waits, and
  // session 3, where it returns.
  for (const expected of [null, WELCOME]) {
    const { offer, activeAfter } = start()
    offer(WELCOME)
    expect(await activeAfter(60_000)).toBe(expected)
  }
})

it('hides a snoozed mark for the run, and acknowledges it at the second snooze', async () => {
  const first = start()
  const tip = first.offer(TIP)
  await pass(600)
  tip.dismiss('outside')
  expect(await first.activeAfter(60_000)).toBe(null)

  // The new run has an empty snoozed set but finds the count of 1 in storage, so the next snooze
  // is the second.
  const { offer, track, activeAfter } = start()
  const again = offer(TIP)
  expect(await activeAfter(600)).toBe(TIP)
  again.dismiss('outside')
  expect(track.mock.calls).toEqual([
    ['coachmark_shown', { key: TIP, kind: 'tip' }],
    ['coachmark_dismissed', { key: TIP, kind: 'tip', status: 'snooze-exhausted', count: 2 }],
    ['coachmark_completed', { key: TIP, kind: 'tip' }],
  ])
})

it('closes a mark that another window acknowledges', async () => {
  const { offer, activeAfter } = start()
  offer(TIP)
  expect(await activeAfter(600)).toBe(TIP)
  const newValue = JSON.stringify({ seen: { [TIP]: { v: 1, at: Date.now() } } })
  // Browsers send this event only to the other windows, so the test dispatches it by hand. The
  // manager reads `newValue` from the event, and nothing needs to be in storage.
  window.dispatchEvent(new StorageEvent('storage', { key: 'ombrix:coach-marks', newValue }))
  expect(await activeAfter(0)).toBe(null)
})

it('walks the catalogue in test mode, past pacing, snoozes and disabled lessons', async () => {
  const { manager, offer, activeAfter } = start(
    WELCOME,
    FIRST_ANSWER,
    'journey.folders',
    'journey.index-rail',
    'journey.mention',
    'journey.slash',
  )
  manager.testMode.value = true
  offer('journey.attachments')
  offer('journey.brain-save')
  const search = offer('journey.search', { gapMs: 180_000 })
  // Opens after its own delay of 600 ms, although the warm-up has not ended and its gap is three
  // minutes.
  expect(await activeAfter(600)).toBe('journey.search')
  search.dismiss('outside')
  // Test mode ignores the snooze and uses a fixed gap of 1500 ms, so the same lesson returns at
  // about 1510 ms.
  expect(await activeAfter(1490)).toBe(null)
  expect(await activeAfter(20)).toBe('journey.search')
})

it('works from memory while storage is full, and starts again after a reset', async () => {
  const write = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const { manager, offer, activeAfter } = start()
  offer(WELCOME)
  await pass(6000)
  manager.skipAllLessons()
  expect(await activeAfter(60_000)).toBe(null)
  manager.reset()
  // The warm-up is long over by now, so only the delay of 600 ms has to run again.
  expect(await activeAfter(600)).toBe(WELCOME)
  // Confirms that the failing write was really reached.
  expect(write).toHaveBeenCalled()
})
