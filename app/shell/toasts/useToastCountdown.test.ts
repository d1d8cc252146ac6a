import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useToastCountdown } from './useToastCountdown'

test('a toast closes after ten seconds in which nobody touched it', async () => {
  vi.useFakeTimers()
  const isPaused = ref(false)
  const close = vi.fn()
  const scope = effectScope()
  const progress = scope.run(() => useToastCountdown({ isPaused: () => isPaused.value, close }))!

  vi.advanceTimersByTime(6_000)
  isPaused.value = true
  await nextTick()
  vi.advanceTimersByTime(30_000)
  expect(progress.value).toBeCloseTo(0.6)
  isPaused.value = false
  await nextTick()
  vi.advanceTimersByTime(3_900)
  expect(close).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  expect(close).toHaveBeenCalledOnce()
  scope.stop()
  vi.useRealTimers()
})
