/*
 * Runs the feed on fake time, covering a pause, a full run, a changed setting and the clean-up.
 * The composable needs an effect scope because it registers a watcher and a dispose hook.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useStreamFeed } from './useStreamFeed'

const TEXT = 'one two three four '.repeat(40)

beforeEach(() => {
  vi.useFakeTimers()
  // Frames become 16 ms timers, so advancing the fake clock also drives the feed. The stubs come
  // after the fake timers because `clearTimeout` is captured right here and must be the fake one.
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => setTimeout(callback, 16))
  vi.stubGlobal('cancelAnimationFrame', clearTimeout)
})
afterEach(() => {
  // The stubs replaced globals while fake timers were on, so they come off before the real timers
  // return.
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('feeds the whole text once, and counts no paused time', () => {
  const feed = effectScope().run(() => useStreamFeed(() => TEXT))!
  feed.toggle()
  expect(feed.fedText.value).toBe('one ')
  vi.advanceTimersByTime(1000)
  feed.toggle()
  // Taken after the pause, which flushes held-back text; measured earlier, it could miss that
  // part.
  const { length } = feed.fedText.value
  vi.advanceTimersByTime(60_000)
  feed.toggle()
  expect(feed.fedText.value).toHaveLength(length)
  vi.runAllTimers()
  expect([feed.phase.value, feed.fedText.value]).toEqual(['complete', TEXT])
})

it('starts over when a setting changes, and leaves no timer behind', async () => {
  const scope = effectScope()
  const feed = scope.run(() => useStreamFeed(() => TEXT))!
  feed.toggle()
  feed.transport.coalesceMs = 80
  // The watcher runs in Vue's next flush, not in the assignment itself.
  await nextTick()
  vi.advanceTimersByTime(1000)
  expect([feed.phase.value, feed.fedText.value]).toEqual(['idle', ''])
  feed.toggle()
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
