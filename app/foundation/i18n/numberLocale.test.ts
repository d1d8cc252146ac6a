import { expect, test } from 'vitest'
import { localeCode } from './i18n'
import { useNumberLocale } from './numberLocale'

test('dates follow the interface, invalid ones are empty', () => {
  const { formatDate } = useNumberLocale()
  localeCode.value = 'en'
  expect(formatDate('2026-03-09T12:00:00Z')).toBe('Mar 9, 2026')
  expect(formatDate('no date')).toBe('')
  localeCode.value = 'fa'
  expect(formatDate('2026-03-09T12:00:00Z', { year: 'numeric' })).toBe('۱۴۰۴')
})
