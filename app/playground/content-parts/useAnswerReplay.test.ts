/*
 * Checks where a replay ends and what it forgets after a seek, with fake timers and a fresh effect
 * scope for each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useAnswerReplay } from './useAnswerReplay'

let scope = effectScope()
/**
 * Run inside the scope, so that stopping it also disposes of the watcher and timers made by the
 * composable.
 */
const replayOf = (id: string) => scope.run(() => useAnswerReplay(id))!

beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => vi.useRealTimers())

it.each([
  ['no such answer', 'done'],
  ['restored-history', 'done'],
  ['interrupted', 'interrupted'],
])('ends "%s" as %s, and a step further changes nothing', (id, phase) => {
  const replay = replayOf(id)
  replay.cursor.value = 1e6
  replay.step()
  expect(replay.cursor.value).toBe(replay.total.value)
  expect([replay.phase.value, replay.isStreaming.value, replay.action.value]).toEqual([
    phase,
    false,
    'Replay',
  ])
})

it('measures only what was watched, and leaves no timer behind', () => {
  const replay = replayOf('news-search')
  replay.toggle()
  vi.advanceTimersByTime(replay.total.value * 30)
  expect(replay.segmentDurations.value.size).toBeGreaterThan(0)

  // Three parts short of the end, so the second run is still under way when the scope stops.
  replay.cursor.value = replay.total.value - 3
  replay.toggle()
  expect(replay.segmentDurations.value.size).toBe(0)
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
