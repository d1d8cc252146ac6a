import { daysBetween } from '@/foundation/i18n/today'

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

  const daysAgo = daysBetween(date, now)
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
