import { expect, test } from 'vitest'
import { localeCode } from '@/foundation/i18n/i18n'
import type { LocaleCode } from '@/foundation/i18n/locales'
import { useModelDisplay } from './useModelDisplay'

test.each<[LocaleCode, string, string]>([
  ['en', 'elm-chat', 'From the catalogue'],
  ['fa', 'elm-chat', 'مدل نمونه: گفت‌وگوی دوستانه و کد ساده.'],
  ['fa', 'unlisted', ''],
])('in %s the description of %s is "%s"', (locale, name, description) => {
  localeCode.value = locale
  const model = { id: '1', name, displayName: 'Own name', description: 'From the catalogue' }
  const { modelDisplayName, modelDescription } = useModelDisplay()
  expect([modelDisplayName(model), modelDescription(model)]).toEqual(['Own name', description])
})
