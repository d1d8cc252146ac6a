const DAY_MS = 86_400_000

export interface DayLabelWords {
  today: string
  yesterday: string
  /** Dates follow the browser's own language when this is left out. */
  locale?: string
}

const ENGLISH: DayLabelWords = { today: 'Today', yesterday: 'Yesterday' }

export function formatDayLabel(
  time: string | number | Date,
  fallback = '',
  { today, yesterday, locale }: DayLabelWords = ENGLISH,
  now = new Date(),
): string {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return fallback

  // Rounded, because a day is 23 or 25 hours long when the clocks change.
  const daysAgo = Math.round((midnight(now) - midnight(date)) / DAY_MS)
  if (daysAgo === 0) return today
  if (daysAgo === 1) return yesterday
  if (daysAgo < 7) return date.toLocaleDateString(locale, { weekday: 'long' })
  const yearOf = (day: Date) => day.toLocaleDateString(locale, { year: 'numeric' })
  return date.toLocaleDateString(locale, {
    day: 'numeric',
    month: 'short',
    ...(yearOf(date) !== yearOf(now) && { year: 'numeric' }),
  })
}

function midnight(date: Date): number {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime()
}
