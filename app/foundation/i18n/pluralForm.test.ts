import { expect, test } from 'vitest'
import { addTexts, localeCode, translate } from './i18n'
import type { LocaleCode } from './locales'

test.each<[LocaleCode, string, number[], string[]]>([
  ['en', 'one | other', [0, 1, 2], ['other', 'one', 'other']],
  ['en', 'zero | one | other', [0, 1, 21], ['zero', 'one', 'other']],
  ['fa', 'one | other', [0, 1, 2], ['other', 'one', 'other']],
  [
    'ar',
    'zero | one | two | few | many | other',
    [0, 1, 2, 3, 11, 100, 103],
    ['zero', 'one', 'two', 'few', 'many', 'other', 'few'],
  ],
])('%s picks among %s', (locale, text, counts, forms) => {
  addTexts(locale, { text })
  localeCode.value = locale
  expect(counts.map((count) => translate('text', {}, count))).toEqual(forms)
})
