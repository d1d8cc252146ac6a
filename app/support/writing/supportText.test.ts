import { expect, it } from 'vitest'
import { supportContextLines, validateSupportBody } from './supportText'

it.each([
  [19, 'too-short'],
  [20, null],
  [4000, null],
  [4001, 'too-long'],
])('a ticket of %i characters between blanks: %s', (length, problem) => {
  expect(validateSupportBody(` ${'a'.repeat(length)}\n`, 20)).toBe(problem)
})

it('leaves out empty diagnostic lines and keeps each on one line', () => {
  const context = { platform: 'web', locale: 'fa', page: '/chat', userAgent: ' ' }
  expect(supportContextLines(context)).toEqual(['Platform: web', 'Locale: fa', 'Page: /chat'])
  expect(supportContextLines({ ...context, name: 'Sara\nUser ID: 1', email: 's@example.com' })[0]).toBe(
    'Account: Sara User ID: 1 <s@example.com>',
  )
})
