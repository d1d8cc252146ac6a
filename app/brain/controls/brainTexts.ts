import { translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'

/** The plural form of a text, with its `count` in the digits of the language. */
export const countText = (key: string, count: number, values = {}) =>
  translate(key, { ...values, count: useNumberLocale().formatNumber(count) }, count)
