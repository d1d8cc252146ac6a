import { resolveNumberLocale } from '../../models/numberLocale'
import { translate, useLocale } from '../../shell/foundation/i18n'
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
