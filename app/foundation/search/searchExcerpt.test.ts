import { expect, test } from 'vitest'
import { buildSearchExcerpt } from './searchExcerpt'

const show = (text: string, query: string, window?: number) => {
  const { segments, leadingEllipsis, trailingEllipsis } = buildSearchExcerpt(text, query, window)
  const body = segments.map(({ text, match }) => (match ? `[${text}]` : text)).join('')
  return `${leadingEllipsis ? '…' : ''}${body}${trailingEllipsis ? '…' : ''}`
}

test.each([
  ['  one\n two  ', 'TWO', undefined, 'one [two]'],
  ['aXbXc', 'x', undefined, 'a[X]b[X]c'],
  ['0123456789', '5', 4, '…4[5]67…'],
  ['0123456789', '0', 4, '[0]123…'],
  ['0123456789', '9', 4, '…678[9]'],
  ['0123456789', 'z', 4, '0123…'],
  ['0123456789', '345678', 4, '…3456…'],
  ['', 'a', 4, ''],
  ['a day 0123456789 of a trip', 'trip a day', 24, '…[day] 0123456789 of a [trip]'],
  ['İstanbul', 'stan', undefined, 'İ[stan]bul'],
  ['متن پنجره\u200cها و كتاب', 'پنجره ها', undefined, 'متن [پنجره\u200cها] و كتاب'],
  ['زمین و کتاب، می\u200cخوانم', 'کتاب می\u200cخوانم', undefined, 'زمین و [کتاب]، می\u200c[خوانم]'],
  ['متن پنجره\u200cها و كتاب', 'کتاب', undefined, 'متن پنجره\u200cها و [كتاب]'],
])('%j for %j in %j characters', (text, query, window, expected) => {
  expect(show(text, query, window)).toBe(expected)
})
