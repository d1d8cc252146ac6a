import { afterEach, expect, test, vi } from 'vitest'
import { parseModelSpecs } from './modelSpecs'
import { formatMetricValue, formatModelDate, joinMetricValue, sizeLimitInMebibytes } from './specFormat'

// Otherwise the time zone set by the date test would stay for later tests.
afterEach(() => vi.unstubAllEnvs())

// The rows lie on both sides of the limits: seconds lose decimals at 1 and at 100, dollars at 100.
// The row with -0.2 makes sure that rounding leaves no "-0".
test.each([
  [0.456, 'seconds', 'en', '0.46s'],
  [12.34, 'seconds', 'en', '12.3s'],
  [150.2, 'seconds', 'en', '150s'],
  [42.5, 'USD', 'en', '$42.50'],
  [1234.5, 'USD', 'en', '$1,235'],
  [0.35, 'USD per 1M tokens', 'en', '$0.35'],
  [25000, 'tokens', 'en', '25K/s'],
  [1350, 'elo', 'en', '1,350'],
  [68.4, null, 'en', '68'],
  [-0.2, 'points', 'en', '0'],
  [68, '%', 'fa', '۶۸'],
])('%s %s in %s reads %s', (value, unit, locale, text) => {
  expect(joinMetricValue(formatMetricValue(value, unit, locale))).toBe(text)
})

test('milliseconds become seconds, and a repeated metric counts once', () => {
  // The first latency wins, so 450 / 1000 gives 0.45s and the 9 is ignored.
  const metrics = [
    { key: 'latency', value: 450, unit: 'ms' },
    { key: 'latency', value: 9, unit: 'seconds' },
    { key: 'first-word', value: 1200, unit: 'Milliseconds' },
  ]
  const option = { name: 'evaluation.artificial-analysis', value: JSON.stringify({ metrics }) }
  const specs = parseModelSpecs({ options: [{ ...option, id: '1', createdAt: '', updatedAt: '' }] })
  const texts = specs.metrics.map(({ value, unit }) => joinMetricValue(formatMetricValue(value, unit, 'en')))
  expect(texts).toEqual(['0.45s', '1.2s'])
})

test.each([
  ['2025-03-01', 'Mar 2025'],
  ['2025-03-01T02:00:00Z', 'Feb 2025'],
  ['soon', null],
  [null, null],
])('in New York the date %s reads %s', (date, text) => {
  vi.stubEnv('TZ', 'America/New_York')
  expect(formatModelDate(date, 'en', { month: 'short', year: 'numeric' })).toBe(text)
})

// 5,000,000 / 1,048,576 is about 4.77, which is cut to 4.7 and not rounded to 4.8.
test.each([
  [20 * 1048576, 20],
  [5_000_000, 4.7],
  [1000, 0],
  [undefined, 0],
])('a limit of %s bytes is %s MB', (bytes, size) => {
  expect(sizeLimitInMebibytes(bytes)).toBe(size)
})
