import { afterEach, describe, expect, it, vi } from 'vitest'
import { chartMaximum, dayTicks, formatValueTick, valueTicks } from './chartScale'
import { usageByDay, usageWindow } from './usageDays'
import { sortUsageRows, usageRows } from './usageRows'

const record = (createdAt: string, usedStars = 1, featureName?: string) => ({
  id: createdAt,
  createdAt,
  usedStars,
  featureName,
})

afterEach(() => vi.unstubAllEnvs())

describe('days', () => {
  it.each([
    ['7d', 8],
    ['30d', 31],
    ['90d', 91],
  ] as const)('%s has %i points', (range, count) => {
    expect(usageByDay([], range)).toHaveLength(count)
  })

  it('follows local days across a clock change and skips what belongs to none', () => {
    vi.stubEnv('TZ', 'Europe/Berlin')
    const now = new Date('2026-03-31T12:00:00Z')
    expect(usageWindow('7d', now)).toEqual({
      fromDate: '2026-03-23T23:00:00.000Z',
      toDate: '2026-03-31T21:59:59.999Z',
    })
    const records = [
      record('2026-03-23T22:59:00Z', 100),
      record('2026-03-23T23:00:00Z', 1),
      record('2026-03-29T21:30:00Z', 2),
      record('2026-03-29T22:30:00Z', 3),
      record('2026-03-30T10:00:00Z', 4),
      record('yesterday', 100),
    ]
    expect(usageByDay(records, '7d', now).map(({ usedStars }) => usedStars)).toEqual([1, 0, 0, 0, 0, 2, 7, 0])
  })
})

describe('rows', () => {
  const records = [
    record('soon', 5, ' Birch '),
    record('2026-01-01', 10, 'Birch'),
    record('2026-01-02', 9, ' '),
  ]

  it('lists the newest first and an unreadable time last', () => {
    expect(usageRows(records, 'per-step', 'Unknown').map(({ usedStars }) => usedStars)).toEqual([9, 10, 5])
  })

  it('sums by trimmed name and sorts stars as numbers', () => {
    const rows = usageRows(records, 'by-feature', 'Unknown')
    expect(sortUsageRows(rows, { column: 'usedStars', isDescending: false }, 'en')).toMatchObject([
      { featureName: 'Unknown', usedStars: 9 },
      { featureName: 'Birch', usedStars: 15 },
    ])
  })
})

describe('scale', () => {
  it.each([
    [[5], 6],
    [[3, 1000], 1200],
    [[1], 3],
    [[44], 60],
    [[90], 120],
    [[0], 100],
    [[], 100],
  ])('%j reaches to %i', (values, maximum) => {
    expect(chartMaximum(values)).toBe(maximum)
  })

  it('labels each value once, and always today', () => {
    expect(valueTicks(1200).map((tick) => formatValueTick(tick, 'en'))).toEqual(['0', '400', '800', '1.2k'])
    expect(valueTicks(2)).toEqual([0, 1, 2])
    expect(dayTicks(8, 7)).toEqual([1, 2, 3, 4, 5, 6, 7])
    expect(dayTicks(8, 4)).toEqual([1, 3, 5, 7])
    expect(dayTicks(91, 6)).toEqual([0, 18, 36, 54, 72, 90])
  })
})
