import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { splitCode } from './splitCode'

const show = (code: string) =>
  splitCode(code)
    .map((part) => (typeof part === 'string' ? part : `⟦${part.map(({ text }) => text).join('')}⟧`))
    .join('')

test('each phrase in code is one piece', () => {
  const lines = readFileSync(new URL('codeWithPhrases.txt', import.meta.url), 'utf8')
  expect(show(lines.replace(/[⟦⟧]/g, ''))).toBe(lines)
})

test.each(['{a}', '%d ', '1.', '(1) ', '[a](b)', '"a', '**'])('thousands of "%s" don\'t hang', (unit) => {
  expect(show(`ا ${unit.repeat(5000)}`).replace(/[⟦⟧]/g, '')).toHaveLength(2 + unit.length * 5000)
})
