const UNITS: [Intl.RelativeTimeFormatUnit, seconds: number][] = [
  ['year', 31_536_000],
  ['month', 2_592_000],
  ['week', 604_800],
  ['day', 86_400],
  ['hour', 3600],
  ['minute', 60],
  ['second', 1],
]

export function relativeTime(time: string, locale: string, now = Date.now()): string {
  const elapsed = (Date.parse(time) - now) / 1000
  if (Number.isNaN(elapsed)) return ''
  const [unit, seconds] = UNITS.find(([, length]) => length <= Math.abs(elapsed)) ?? UNITS.at(-1)!
  return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(Math.trunc(elapsed / seconds), unit)
}
