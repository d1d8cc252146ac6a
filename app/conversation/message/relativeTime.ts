import { daysBetween } from '@/foundation/i18n/today'

const DAY_SECONDS = 86_400
const UNITS: [Intl.RelativeTimeFormatUnit, seconds: number][] = [
  ['year', 365 * DAY_SECONDS],
  ['month', 30 * DAY_SECONDS],
  ['week', 7 * DAY_SECONDS],
  ['day', DAY_SECONDS],
  ['hour', 3600],
  ['minute', 60],
  ['second', 1],
]

/** The time may lie in the future if the device's clock is slow. */
export function relativeTime(time: string, locale: string, now = Date.now()): string {
  const elapsed = Math.max(0, (now - Date.parse(time)) / 1000)
  if (Number.isNaN(elapsed)) return ''
  const [unit, seconds] = UNITS.find(([, length]) => length <= elapsed) ?? UNITS.at(-1)!
  const count = unit === 'day' ? daysBetween(time, now) : Math.trunc(elapsed / seconds)
  // "Last month" would be wrong for most times between one and two months ago.
  const numeric = seconds > DAY_SECONDS ? 'always' : 'auto'
  return new Intl.RelativeTimeFormat(locale, { numeric }).format(-count, unit)
}
