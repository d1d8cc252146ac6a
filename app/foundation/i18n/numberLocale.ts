import { computed } from 'vue'
import { useLocale } from './i18n'
import { resolveNumberLocale } from './locales'
import { perTimeZone } from './today'

const DAY = { year: 'numeric', month: 'short', day: 'numeric' } as const
const TIME = { hour: '2-digit', minute: '2-digit' } as const

export function useNumberLocale() {
  const { code } = useLocale()
  const numberLocale = computed(() => resolveNumberLocale(code.value))

  /** In the calendar of the language; empty for an invalid time. */
  function formatDate(time: string | number | Date, options: Intl.DateTimeFormatOptions = DAY): string {
    const date = new Date(time)
    return Number.isNaN(date.getTime()) ? '' : dateFormat(numberLocale.value, options).format(date)
  }

  return {
    numberLocale,
    formatNumber: (value: number, options?: Intl.NumberFormatOptions) =>
      numberFormat(numberLocale.value, options).format(value),
    formatDate,
    formatTime: (isoTime: string) => formatDate(isoTime, TIME),
    formatYear(date: Date) {
      const parts = dateFormat(numberLocale.value, { year: 'numeric' }).formatToParts(date)
      // Japanese adds a word.
      return parts.find(({ type }) => type === 'year')?.value
    },
  }
}

const numberFormats = new Map<string, Intl.NumberFormat>()

/** Cached, because creating a format is slow, and lists and charts write dozens of numbers. */
export function numberFormat(locale: string, options?: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = JSON.stringify([locale, options])
  const format = numberFormats.get(key) ?? new Intl.NumberFormat(locale, options)
  numberFormats.set(key, format)
  return format
}

const dateFormats = perTimeZone(() => new Map<string, Intl.DateTimeFormat>())

/** Cached too: every message shows its time. */
export function dateFormat(locale: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = JSON.stringify([locale, options])
  const formats = dateFormats()
  const format = formats.get(key) ?? new Intl.DateTimeFormat(locale, options)
  formats.set(key, format)
  return format
}
