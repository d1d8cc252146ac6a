import { expect, test } from 'vitest'
import { foldSearchText } from './foldSearchText'
import { createTextSearch } from './searchPattern'

test.each([
  ['أإآٱ', 'اااا'],
  ['٣٫۵', '3.5'],
  ['مـدرسةٌ على', 'مدرسه علی'],
  ['پيام جزئیات', 'پیام جزییات'],
  ['یک\u200cجا', 'یک جا'],
  ['  CAFÉ\n Đổi ＡＩ ', 'cafe doi ai'],
  ['が', 'が'],
])('%j is searched as %j', (text, folded) => expect(foldSearchText(text)).toBe(folded))

test.each([
  ['کارگاه سفال', 'كارگاه', true],
  ['خلاصه\u200cسازی', 'خلاصه سازي', true],
  ['خلاصه\u200cسازی', 'خلاصهسازی', true],
  ['خلاصه سازی', 'خلاصه\u200cسازی', true],
  ['پنجره\u200cی زمینه', 'پنجرهٔ زمینه', true],
  ['پنجرهٔ زمینه', 'پنجره\u200cی زمینه', true],
  ['در سایه', 'درس', false],
  ['مدرسة ٢', 'مدرسه 2', true],
  ['نسخهٔ ۲٫۵', '2.5', true],
  ['Điện (thoại)', 'dien (', true],
  ['CO₂ in m³', 'CO₂ in m³', true],
  ['が', 'か', false],
  ['ﾃﾞｰﾀ', 'データ', true],
  ['か\u3099', 'が', true],
  ['a', ' ', true],
])('%j holds %j: %s', (text, query, expected) => expect(createTextSearch(query)(null, text)).toBe(expected))

test('a long run of half-spaces is searched in no time', () => {
  expect(createTextSearch('ه x')(`ه${'\u200c'.repeat(200_000)}`)).toBe(false)
})
