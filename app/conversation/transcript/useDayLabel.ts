import { translate, useLocale } from '@/foundation/i18n/i18n'
import { resolveNumberLocale } from '@/foundation/i18n/numberLocale'
import { formatDayLabel } from './dayLabel'

export function useDayLabel() {
  const { locale } = useLocale()
  return (date: string, fallback: string) =>
    formatDayLabel(date, fallback, {
      today: translate('transcript-today'),
      yesterday: translate('transcript-yesterday'),
      locale: resolveNumberLocale(locale.value.language),
    })
}
