import { localeCode } from '@/foundation/i18n/i18n'
import { LOCALES } from '@/foundation/i18n/locales'
import type { Direction } from './textDirection'

/** The likely language of a text that runs in this direction, for screen readers. */
export function languageOf(direction: Direction) {
  const interfaceLocale = LOCALES.find(({ code }) => code === localeCode.value)!
  return interfaceLocale.dir === direction ? interfaceLocale.language : direction === 'rtl' ? 'fa' : 'en'
}
