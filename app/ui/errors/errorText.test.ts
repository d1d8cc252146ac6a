import { expect, test } from 'vitest'
import { errorText } from './errorText'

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
