import { expect, test } from 'vitest'
import { cleanAddress, isEmailAddress } from './formRules'

test.each([
  ['\u200e sara.k+zorvan@mail.example.com\u200f ', 'sara.k+zorvan@mail.example.com'],
  ['sara۱۳۷۵@example.com', 'sara1375@example.com'],
  ['ｔａｒｏ＠example．com', 'taro@example.com'],
])('%j is read as %s', (pasted, address) => {
  expect(cleanAddress(pasted)).toBe(address)
  expect(isEmailAddress(address)).toBe(true)
})

test.each(['a@example.com,b@example.com', '<sara@example.com>', 'sara@example.com.', 'سارا@example.com'])(
  '%s is refused',
  (text) => expect(isEmailAddress(text)).toBe(false),
)
