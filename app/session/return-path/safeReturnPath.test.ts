import { expect, test } from 'vitest'
import { safeReturnPath } from './safeReturnPath'

test.each([
  ['/laboratory/council#x', '/laboratory/council#x'],
  ['/chat/a?x=1&y=2', '/chat/a?x=1&y=2'],
  [['/chat/first', '/chat/second'], '/chat/first'],
  ['/authors', '/authors'],
  ['/en/chat/a#x', '/chat/a#x'],
  ['/en//other.example', '/other.example'],
  ['//other.example', '/chat'],
  ['/.//other.example', '/chat'],
  ['/\\other.example', '/chat'],
  ['/\t/other.example', '/chat'],
  ['https://other.example/chat', '/chat'],
  ['javascript:alert(1)', '/chat'],
  ['/auth/sign-up', '/chat'],
  ['/fa/auth', '/chat'],
  ['/chat/../auth/sign-in', '/chat'],
  ['', '/chat'],
  [undefined, '/chat'],
])('%j leads to %s', (wanted, path) => {
  expect(safeReturnPath(wanted, '/chat', 'https://zorvan.example')).toBe(path)
})
