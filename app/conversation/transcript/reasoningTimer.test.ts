import { expect, test } from 'vitest'
import { createReasoningTimer } from './reasoningTimer'

const thinking = [
  { type: 'reasoning-start', id: 'r1', seq: 1 },
  { type: 'reasoning-delta', id: 'r1', text: 'Let me see', seq: 2 },
]
const answered = [
  ...thinking,
  { type: 'reasoning-end', id: 'r1', seq: 3 },
  { type: 'text-delta', id: 't1', text: 'Friday.', seq: 4 },
]

test('reasoning that is watched gets its duration, and keeps it once the answer is stored', () => {
  let now = 1000
  const timer = createReasoningTimer(() => now)
  const observe = (parts: typeof thinking, streaming: boolean) =>
    timer.observe([{ messageId: 'a', parts, streaming }]).get('a')

  expect(observe(thinking, true)).toBeUndefined()
  now = 3500
  expect([...observe(answered, true)!.values()]).toEqual([2500])
  now = 9000
  const durations = observe(answered, false)
  expect([...durations!.values()]).toEqual([2500])
  expect(observe(answered, false)).toBe(durations)

  timer.reset()
  expect(observe(answered, false)).toBeUndefined()
})

test('reasoning that was over before it arrived took the time since the question', () => {
  let now = 1000
  const timer = createReasoningTimer(() => now)
  timer.observe([], true)
  now = 1800
  const [first] = timer.observe([{ messageId: 'a', parts: answered, streaming: true }]).values()
  expect([...first!.values()]).toEqual([800])
})

test('reasoning that was over before has none', () => {
  let now = 0
  const timer = createReasoningTimer(() => now)
  timer.observe([{ messageId: 'a', parts: answered, streaming: true }])
  now = 5000
  expect(timer.observe([{ messageId: 'a', parts: answered, streaming: false }]).size).toBe(0)
})
