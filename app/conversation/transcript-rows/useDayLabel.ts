import { translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import { today } from '@/foundation/i18n/today'
import { formatDayLabel } from './dayLabel'

export function useDayLabel() {
  const { numberLocale } = useNumberLocale()
  return (date: string, fallback: string) =>
    formatDayLabel(
      date,
      fallback,
      {
        today: translate('transcript-today'),
        yesterday: translate('transcript-yesterday'),
        locale: numberLocale.value,
      },
      today.value,
    )
}
