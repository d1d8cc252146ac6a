import { expect, test } from 'vitest'
import { addTexts } from '@/foundation/i18n/i18n'
import { DEFAULT_LOCALE } from '@/foundation/i18n/locales'
import { errorText, untranslatedMessage } from './errorText'

test.each([
  [{ code: 'FOLDER_IS_LOCKED', message: 'FOLDER_IS_LOCKED' }],
  [{ message: 'http-502' }],
  [{ message: '' }],
  [undefined],
])('%j gets a general sentence', (error) => {
  expect(errorText(error)).toBe(errorText(null))
})

test('a sentence of the service is told as it is', () => {
  expect(errorText(new Error('The folder is locked.'))).toBe('The folder is locked.')
  expect(errorText(new Error('ロックされています'))).toBe('ロックされています')
})

test.each([
  [{ code: 'MODEL_NOT_FOUND', message: 'No such model.' }],
  [{ message: 'MODEL_NOT_FOUND' }],
  [{ code: 'FOLDER_IS_LOCKED', message: 'The folder is locked.' }],
])('%j is told in the language of the moment after it was stored', (error) => {
  const keep = (text: string) => addTexts(DEFAULT_LOCALE, { 'api.MODEL_NOT_FOUND': text })
  keep('before')
  const message = untranslatedMessage(error)
  keep('after')
  expect(errorText({ message })).toBe(errorText(error))
})
