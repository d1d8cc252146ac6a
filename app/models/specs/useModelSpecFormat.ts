/*
 * Binds the plain formatters to the reader's number locale and looks up translated names. The
 * locale is read at each call, so a call made after a language change uses the new one. Labels
 * fall back to text derived from the key or status, while a description without a translation
 * stays undefined.
 */
import { hasText, translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import { capitalizeFirst, metricLabelFromKey } from './metricUnits'
import { formatMetricValue, formatModelDate } from './specFormat'

/** Metric names, lifecycle states, dates and figures in the current language. */
export function useModelSpecFormat() {
  const { numberLocale } = useNumberLocale()

  return {
    metricLabel: (key: string) => firstText([`metric-${key}`]) ?? metricLabelFromKey(key),
    metricDescription,
    lifecycleLabel: (status: string) => firstText([`lifecycle-${status}`]) ?? capitalizeFirst(status),
    formatCutoff: (date: string | null) =>
      formatModelDate(date, numberLocale.value, { month: 'short', year: 'numeric' }),
    formatAddedOn: (date: string | undefined) =>
      formatModelDate(date, numberLocale.value, { day: 'numeric', month: 'short', year: 'numeric' }),
    formatMetricValue(value: number, unit: string | null) {
      const figure = formatMetricValue(value, unit, numberLocale.value)
      // A dollar sign or an empty affix is not in this table, so such a figure is returned as it
      // came.
      const affixText = { s: 'metric-unit-seconds', '/s': 'metric-unit-per-second' }[figure.affix]
      return affixText ? { ...figure, affix: translate(affixText) } : figure
    },
  }
}

function metricDescription(key: string): string | undefined {
  // Goes from the exact key to the shortest form: "aa-coding-index" tries itself, "aa-coding",
  // "coding-index" and "coding".
  const names = [key, key.replace(/^aa-/, '')].flatMap((name) => [name, name.replace(/-index$/, '')])
  return firstText(names.map((name) => `metric-desc-${name}`))
}

function firstText(keys: string[]): string | undefined {
  const key = keys.find((candidate) => hasText(candidate))
  return key && translate(key)
}
