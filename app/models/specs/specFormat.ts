import { numberFormat } from '@/foundation/i18n/numberLocale'
import { RIGHT_TO_LEFT } from '@/ui/text/textDirection'
import { metricUnitKind } from './metricUnits'

export interface FormattedMetricValue {
  display: string
  affix: string
  affixSide: 'start' | 'end'
}

const BARE_DATE = /^\d{4}(-\d{2}){0,2}$/
const MEBIBYTE = 1024 * 1024

export function formatMetricValue(value: number, unit: string | null, locale: string): FormattedMetricValue {
  const size = Math.abs(value)
  const format = (options: Intl.NumberFormatOptions) =>
    numberFormat(locale, { ...options, signDisplay: 'negative' }).format(value)
  const fixed = (minimumFractionDigits: number, maximumFractionDigits: number) =>
    format({ minimumFractionDigits, maximumFractionDigits })
  const compact = () =>
    size < 10_000 ? fixed(0, 0) : format({ notation: 'compact', maximumFractionDigits: 1 })

  switch (metricUnitKind(unit, value)) {
    case 'usd':
      return { display: size < 100 ? fixed(2, 2) : compact(), affix: '$', affixSide: 'start' }
    case 'seconds':
      return { display: size < 1 ? fixed(2, 2) : fixed(0, size < 100 ? 1 : 0), affix: 's', affixSide: 'end' }
    case 'tokens-per-second':
      return { display: compact(), affix: '/s', affixSide: 'end' }
    case 'elo':
    case 'points':
      return { display: compact(), affix: '', affixSide: 'end' }
    default:
      return { display: fixed(0, 0), affix: '', affixSide: 'end' }
  }
}

export function joinMetricValue({ display, affix, affixSide }: FormattedMetricValue): string {
  if (isWord(affix)) return `${display} ${affix}`
  return affixSide === 'start' ? affix + display : display + affix
}

/** Above a bar there is no room for a word. */
export const shortMetricValue = (figure: FormattedMetricValue) =>
  isWord(figure.affix) ? figure.display : joinMetricValue(figure)

const isWord = (affix: string) => RIGHT_TO_LEFT.test(affix)

/** Null for a text that is no date. */
export function formatModelDate(
  text: string | null | undefined,
  locale: string,
  options: Intl.DateTimeFormatOptions,
): string | null {
  if (!text || Number.isNaN(Date.parse(text))) return null
  // A date without a time parses as midnight UTC, which is the day before in the Americas.
  const timeZone = BARE_DATE.test(text) ? 'UTC' : undefined
  return new Date(text).toLocaleDateString(locale, { ...options, timeZone })
}

/** Rounded down, so that a file of the displayed size is always accepted. */
export function sizeLimitInMebibytes(bytes: number | undefined): number {
  return Math.floor(((bytes ?? 0) / MEBIBYTE) * 10) / 10
}
