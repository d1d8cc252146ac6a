import { expect, test } from 'vitest'
import { createUpdateLog } from '../prompt/updateLog'
import { formatAgoShort, formatRemainingShort, formatUpdateLogText } from './debugTexts'

test.each([
  [-1, '0s', '0s'],
  [9_999, '9s', '10.0s'],
  [10_000, '10s', '10s'],
  [187_000, '3m07', '3m'],
  [7_500_000, '2h05', '2h05'],
])('%d ms is %s ago and %s to go', (ms, ago, remaining) => {
  expect([formatAgoShort(ms, 0), formatRemainingShort(ms)]).toEqual([ago, remaining])
})

test('the log keeps 200 lines with short details, whatever it is given', () => {
  const { events, record } = createUpdateLog(true)
  const circular: Record<string, unknown> = {}
  circular.self = circular
  for (let count = 0; count < 199; count++) record('android', 'info', 'filler', circular)
  record('android', 'info', 'long', 'x'.repeat(241))
  record('desktop', 'bad', 'failed', new TypeError())

  expect(events.value[0]?.id).toBe(2)
  const lastTwo = events.value.slice(-2).map((entry) => ({ ...entry, at: 0 }))
  expect(formatUpdateLogText(lastTwo, 45_000)).toBe(
    `   45s  android info long — ${'x'.repeat(239)}…\n   45s  desktop bad  failed — TypeError`,
  )
})
