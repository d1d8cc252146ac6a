/*
 * Tests the demo player on fake timers, and the conversion of answers into lists. A helper starts
 * a run in an effect scope of its own and moves the clock past the lead-in, so the tests count
 * their time from the first beat. The scenarios set no pacing, so the figures follow from the
 * defaults.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { type AssistantRow, type DemoBeat, formatAnswerAsList } from './scenario'
import { useDemoPlayer } from './useDemoPlayer'

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses is hoisted too. The mock
 * reads the field at each call, which lets a test switch it.
 */
const motion = vi.hoisted(() => ({ isReduced: false }))
vi.mock('@/foundation/preferences/reducedMotion', () => ({ prefersReducedMotion: () => motion.isReduced }))

const ANSWER: DemoBeat = { kind: 'answer', model: 'm', reasoning: 'a b c', text: 'one two\n\nthree' }
const LEAD_IN_MS = 500

function started(beats: DemoBeat[], ghostType = false) {
  // Stands in for a component: `onScopeDispose` in the player needs an active scope, and stopping
  // it plays the part of unmounting.
  const scope = effectScope()
  const scenario = () => ({ id: 'test', viewer: 'you', cast: {}, models: {}, beats })
  const player = scope.run(() => useDemoPlayer({ scenario, ghostType: () => ghostType }))!
  player.start()
  vi.advanceTimersByTime(LEAD_IN_MS)
  return { ...player, scope }
}

beforeEach(() => {
  motion.isReduced = false
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

// The three lengths meet the slowest pace, one between the limits, and the fastest.
test.each([
  [10, 26],
  [100, 17],
  [1000, 8],
])('a turn of %i characters is typed at %i ms each, then pending, then delivered', (length, delay) => {
  const { rows, draft } = started([{ kind: 'say', who: 'you', text: 'x'.repeat(length) }], true)
  vi.advanceTimersByTime(length * delay - 1)
  expect([draft.value.length, rows.value]).toEqual([length - 1, []])
  // One millisecond for the last character, then the pause before sending.
  vi.advanceTimersByTime(1 + 260)
  expect([draft.value, rows.value]).toMatchObject(['', [{ status: 'PENDING' }]])
  vi.advanceTimersByTime(320)
  expect(rows.value).toMatchObject([{ status: 'COMPLETED' }])
})

test('a colleague is shown typing, and their message is never pending', () => {
  // The cast is empty, so `noah` serves as both key and name.
  const { rows, typing } = started([{ kind: 'say', who: 'noah', text: 'Hi', typingMs: 900 }])
  expect(typing.value).toEqual(['noah'])
  vi.advanceTimersByTime(900)
  expect([typing.value, rows.value]).toMatchObject([
    [],
    [{ userId: 'ombrix-demo-noah', status: 'COMPLETED' }],
  ])
})

test('an answer streams in chunks and keeps the time of its reasoning', () => {
  const { rows, finished, lastSettledAnswerKey } = started([ANSWER])
  vi.runAllTimers()
  const { key, parts, durations } = rows.value[0] as AssistantRow
  // Parts without a text, such as the start, end and finish marks, drop out here.
  expect(parts.flatMap(({ text }) => text ?? [])).toEqual(['a ', 'b ', 'c', 'one two\n\n', 'three'])
  // Three reasoning chunks at 110 ms each make 330.
  expect([durations.get('r0'), finished.value, lastSettledAnswerKey.value]).toEqual([330, true, key])
})

test('a replay in mid-answer abandons it; start plays once; no timer outlives the owner', () => {
  const { rows, start, replay, scope } = started([ANSWER])
  // 700 ms pass before the answer and 110 before each chunk of reasoning, so only the first chunk
  // has arrived.
  vi.advanceTimersByTime(900)
  // If this began a new run, the rows would be empty and reading the key below would throw.
  start()
  const abandoned = rows.value[0]!.key
  replay()
  vi.advanceTimersByTime(LEAD_IN_MS - 1)
  expect(rows.value).toEqual([])
  vi.advanceTimersByTime(1)
  expect(rows.value[0]?.key).not.toBe(abandoned)
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})

test('with reduced motion everything is there at once', () => {
  motion.isReduced = true
  const { rows, finished } = started(
    [{ kind: 'say', who: 'you', text: 'Hi' }, { kind: 'wait', ms: 5000 }, ANSWER],
    true,
  )
  // The wait of 5000 ms has not passed on the clock, so the rows cannot come from a played run.
  expect([finished.value, rows.value]).toMatchObject([true, [{ status: 'COMPLETED' }, { streaming: false }]])
})

test.each([
  ['plain\n\ntext', 'plain\n\ntext'],
  ['Lead\n\n**a** 1\n2\n\n**b**\n\nEnd\n\n**c**', 'Lead\n\n- **a** 1 2\n- **b**\n\nEnd\n\n- **c**'],
  ['- first\n\n**b**', '- first\n- **b**'],
])('%j as a list', (text, list) => expect(formatAnswerAsList(text)).toBe(list))
