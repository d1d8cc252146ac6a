import type { UsageRecord } from '@api/records'

export const USAGE_RANGES = {
  '7d': { days: 7, label: 'last-7-days' },
  '30d': { days: 30, label: 'last-30-days' },
  '90d': { days: 90, label: 'last-3-months' },
} as const

export type UsageRange = keyof typeof USAGE_RANGES

export interface UsageDay {
  /** The local midnight that starts the day. */
  date: number
  usedStars: number
}

// Uses calendar dates, since days with a clock change don't have 24 hours.
const startOfDay = (time: Date, daysLater = 0) =>
  new Date(time.getFullYear(), time.getMonth(), time.getDate() + daysLater).getTime()

/** Today and the range's days before it. */
export function usageWindow(range: UsageRange, now = new Date()) {
  return {
    fromDate: new Date(startOfDay(now, -USAGE_RANGES[range].days)).toISOString(),
    toDate: new Date(startOfDay(now, 1) - 1).toISOString(),
  }
}

/** One point per day. Ignores records outside the range or with an invalid time. */
export function usageByDay(records: UsageRecord[], range: UsageRange, now = new Date()): UsageDay[] {
  const totals = new Map<number, number>()
  for (const record of records) {
    const date = startOfDay(new Date(record.createdAt))
    totals.set(date, (totals.get(date) ?? 0) + record.usedStars)
  }
  const { days } = USAGE_RANGES[range]
  return Array.from({ length: days + 1 }, (_, index) => {
    const date = startOfDay(now, index - days)
    return { date, usedStars: totals.get(date) ?? 0 }
  })
}
