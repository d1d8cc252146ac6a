import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createAnnouncements } from './announcements'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a hold lasts at least two seconds after its first release', () => {
  const queue = createAnnouncements()
  queue.request('whats-new')
  queue.hold()
  queue.release(500)
  queue.release(9000)
  vi.advanceTimersByTime(1999)
  expect(queue.isShowing('whats-new')).toBe(false)
  vi.advanceTimersByTime(1)
  expect(queue.isShowing('whats-new')).toBe(true)
})

test('a new hold cancels the release under way', () => {
  const queue = createAnnouncements()
  queue.request('pwa-update')
  queue.hold()
  queue.release(500)
  vi.advanceTimersByTime(1500)
  queue.hold()
  queue.release()
  vi.advanceTimersByTime(1000)
  expect(queue.isShowing('pwa-update')).toBe(false)
  vi.advanceTimersByTime(1000)
  expect(queue.isShowing('pwa-update')).toBe(true)
})
