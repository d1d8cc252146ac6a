import { expect, test } from 'vitest'
import { i18n } from '@/foundation/i18n/i18n'
import { useModelDisplay } from './useModelDisplay'

test.each([
  ['en', 'elm-chat', 'From the catalogue'],
  ['fa', 'elm-chat', 'مدل نمونه: گفت‌وگوی دوستانه و کد ساده.'],
  ['fa', 'unlisted', ''],
])('in %s the description of %s is "%s"', (locale, name, description) => {
  i18n.global.locale.value = locale
  const model = { id: '1', name, displayName: 'Own name', description: 'From the catalogue' }
  const { modelDisplayName, modelDescription } = useModelDisplay()
  expect([modelDisplayName(model), modelDescription(model)]).toEqual(['Own name', description])
})
