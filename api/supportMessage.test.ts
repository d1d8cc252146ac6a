import { expect, it } from 'vitest'
import { withDiagnostics, withoutDiagnostics } from './supportMessage'

it.each([
  ['a plain text', 'The export is empty.\nSince Monday.'],
  [
    'lines that look like diagnostics',
    'Topic: bug\nUser ID: 7\n\n--- Diagnostics (after 3 characters) ---\nPage: /',
  ],
  ['a whole ticket pasted in', withDiagnostics('An older ticket', ['Topic: bug'])],
])('gives back %s', (_, text) => {
  expect(withoutDiagnostics(withDiagnostics(text, ['Topic: other', 'Locale: fa']))).toBe(text)
})

it('leaves a reply alone that quotes the divider', () => {
  const reply = 'What does this mean?\n\n--- Diagnostics (after 3 characters) ---\nPage: /chat'
  expect(withoutDiagnostics(reply)).toBe(reply)
})
