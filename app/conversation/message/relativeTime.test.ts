import { afterEach, expect, test, vi } from 'vitest'
import { relativeTime } from './relativeTime'

afterEach(() => vi.unstubAllEnvs())

test.each([
  ['2026-03-13T09:09', 'now'],
  ['2026-03-13T08:58', '2 minutes ago'],
  ['2026-03-12T20:00', '13 hours ago'],
  ['2026-03-12T08:00', 'yesterday'],
  ['2026-03-11T20:00', '2 days ago'],
  ['2026-02-28T20:00', '1 week ago'],
  ['2025-01-20T09:00', '1 year ago'],
  ['soon', ''],
])('on 13 March at nine, %s is %s', (time, text) => {
  vi.stubEnv('TZ', 'Asia/Tehran')
  expect(relativeTime(time, 'en', Date.parse('2026-03-13T09:00'))).toBe(text)
})
