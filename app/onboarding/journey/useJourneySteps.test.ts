// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import {
  type CoachMarkAnchorId,
  registerCoachMarkAnchor,
  unregisterCoachMarkAnchor,
} from '@/foundation/overlays/coachMarkAnchors'
import { type JourneyLesson, ONBOARDING_JOURNEYS } from './journeys'
import { useJourneySteps } from './useJourneySteps'

const welcome = ONBOARDING_JOURNEYS[0]!
const element = document.createElement('div')
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const removeAnchor = (id: CoachMarkAnchorId) => unregisterCoachMarkAnchor(id, element)

/** The welcome tour, just opened; every surface takes 350 ms. */
function openTour(firstStep: number) {
  const activeLesson = shallowRef<JourneyLesson>()
  const surfaces = {
    prepareFor: vi.fn(() => new Promise<void>((done) => setTimeout(done, 350))),
    release: vi.fn(),
  }
  const onFinish = vi.fn()
  const steps = effectScope().run(() =>
    useJourneySteps({ activeLesson, surfaces, onFinish, firstStepOf: () => firstStep }),
  )!
  activeLesson.value = welcome
  const indexAfter = (ms: number) => pass(ms).then(() => steps.placed.value?.index)
  return { ...steps, activeLesson, surfaces, onFinish, indexAfter }
}

beforeEach(() => {
  vi.useFakeTimers()
  for (const { anchor } of welcome.steps!) registerCoachMarkAnchor(anchor, element)
})
afterEach(() => vi.useRealTimers())

it('hides a resumed tour until its step is placed, and takes one move at a time', async () => {
  const { moveBy, indexAfter } = openTour(2)
  expect(await indexAfter(340)).toBe(undefined)
  expect(await indexAfter(10)).toBe(2)
  moveBy(1)
  moveBy(-1)
  expect(await indexAfter(5000)).toBe(3)
})

it.each([
  { from: 2, missing: 'sidebar-invite', by: 1, endsAt: 4, finishes: false },
  { from: 4, missing: 'sidebar-invite', by: -1, endsAt: 2, finishes: false },
  { from: 1, missing: 'composer', by: -1, endsAt: 1, finishes: false },
  { from: 3, missing: 'composer-brain', by: 1, endsAt: 3, finishes: true },
] as const)('skips the missing $missing when moving by $by from step $from', async (row) => {
  const { moveBy, indexAfter, onFinish } = openTour(row.from)
  await pass(350)
  removeAnchor(row.missing)
  moveBy(row.by)
  expect(await indexAfter(2340)).toBe(row.from)
  expect(await indexAfter(400)).toBe(row.endsAt)
  expect(onFinish).toHaveBeenCalledTimes(Number(row.finishes))
})

it.each([100, 1000])(
  'abandons a move whose lesson closes after %i ms, and releases its surface',
  async (ms) => {
    const { moveBy, indexAfter, activeLesson, surfaces, onFinish } = openTour(3)
    await pass(350)
    removeAnchor('composer-brain')
    moveBy(1)
    await pass(ms)
    surfaces.release.mockClear()
    activeLesson.value = undefined
    expect(await indexAfter(5000)).toBe(undefined)
    expect(surfaces.release).toHaveBeenCalledOnce()
    expect(onFinish).not.toHaveBeenCalled()
  },
)
