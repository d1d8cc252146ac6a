import { useLocale } from './i18n'

/** Arabic is read with Latin digits here; Persian keeps its own. */
export function resolveNumberLocale(locale: string | null | undefined): string {
  if (!locale) return 'en-US'
  return locale.startsWith('ar') ? 'ar-AE-u-nu-latn' : locale
}

export function useNumberLocale() {
  const { code } = useLocale()
  return {
    formatNumber: (value: number, options?: Intl.NumberFormatOptions) =>
      value.toLocaleString(resolveNumberLocale(code.value), options),
    /** In the calendar of the language. */
    formatYear(date: Date) {
      const format = new Intl.DateTimeFormat(resolveNumberLocale(code.value), { year: 'numeric' })
      // Japanese adds a word.
      return format.formatToParts(date).find(({ type }) => type === 'year')?.value
    },
    formatTime: (isoTime: string) => {
      const time = new Date(isoTime)
      if (Number.isNaN(time.getTime())) return ''
      return timeFormatOf(resolveNumberLocale(code.value)).format(time)
    },
  }
}

const timeFormats = new Map<string, Intl.DateTimeFormat>()

/** Making a format takes far longer than using it, and every message shows its time. */
function timeFormatOf(locale: string): Intl.DateTimeFormat {
  const format =
    timeFormats.get(locale) ?? new Intl.DateTimeFormat(locale, { hour: '2-digit', minute: '2-digit' })
  timeFormats.set(locale, format)
  return format
}

export function toFiniteNumber(value: unknown): number {
  const number = typeof value === 'string' && !value.trim() ? 0 : Number(value)
  return Number.isFinite(number) ? number : 0
}
