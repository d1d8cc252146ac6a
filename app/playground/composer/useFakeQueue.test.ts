/*
 * Drives the fake queue on fake time and checks when messages move from the queue to the sent log.
 * An effect scope stands in for a component.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useFakeQueue } from './useFakeQueue'

afterEach(() => void vi.useRealTimers())

test('a held response keeps the queue; released, it hands over one message at a time', () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const bench = scope.run(useFakeQueue)!
  // Advances time, then flattens the state into one line: sent texts joined, status, queued texts.
  // 'a busy b c' means a was sent and two wait.
  const after = (ms: number) => {
    vi.advanceTimersByTime(ms)
    const queued = bench.queue.value.map(({ text }) => text)
    return [bench.sent.value.map(({ text }) => text).join(''), bench.status.value, ...queued].join(' ')
  }

  bench.isHeld.value = true
  for (const text of 'abc') bench.send({ text, attachmentCount: 0 })
  expect(after(599)).toBe('a busy b c')
  expect(after(60_000)).toBe('a streaming b c')

  bench.isHeld.value = false
  expect(after(2199)).toBe('a streaming b c')
  expect(after(1)).toBe('ab busy c')
  bench.clear()
  // 600 ms busy plus 2200 ms streaming; with the queue cleared, nothing follows.
  expect(after(2800)).toBe('ab idle')
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})

test('stopping ends a held response, and the next message waits its turn', () => {
  vi.useFakeTimers()
  const bench = effectScope().run(useFakeQueue)!
  bench.isHeld.value = true
  for (const text of 'ab') bench.send({ text, attachmentCount: 0 })
  // Finishing hands over b at once, so the status is busy again and c has to queue.
  bench.finish()
  bench.send({ text: 'c', attachmentCount: 0 })

  bench.isHeld.value = false
  vi.runAllTimers()
  expect(bench.sent.value.map(({ text }) => text)).toEqual(['a', 'b', 'c'])
})
