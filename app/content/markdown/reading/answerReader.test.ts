import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { visibleText } from '../testing/visibleText'
import { createAnswerReader } from './answerReader'
import type { AnswerBlock } from './parseBlocks'

const read = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8').trimEnd()
const stress = read('../../../playground/markdown-stream/stressDocument.txt')
const tricky = read('trickyAnswer.txt')

const readAtOnce = (text: string) => createAnswerReader().read(text, true)

/** Line numbers count from where the last reading began. */
const withoutLines = (blocks: AnswerBlock[]) =>
  blocks.map((block) =>
    [block, ...block.rows].map(({ key, tokens }) => ({
      key,
      isLoose: block.isLoose,
      tokens: tokens.map((token) => ({ ...token, map: null })),
    })),
  )

test.each([
  ['the stress document', stress],
  ['the stress document with CRLF', stress.replaceAll('\n', '\r\n')],
  ['an answer full of half-open marks', tricky],
])('%s, cut anywhere, never shows what it must take back', (_name, text) => {
  const final = visibleText(readAtOnce(text))
  const reader = createAnswerReader()
  let before = ''
  for (let end = 1; end <= text.length; end++) {
    const shown = visibleText(reader.read(text.slice(0, end), false))
    if (!final.startsWith(shown) || !shown.startsWith(before))
      expect(`${text.slice(0, end)}⏎${shown}`).toBe('a longer beginning of the final text')
    before = shown
  }
  expect(withoutLines(reader.read(text, true))).toEqual(withoutLines(readAtOnce(text)))
})

test.each([3, 17, 100])('chunks of %i characters end in the one-shot result', (size) => {
  const text = `${stress}\n\nSee [the list][1] and [1].\n\n${tricky}\n\n[1]: https://example.com`
  const reader = createAnswerReader()
  for (let end = size; end < text.length; end += size) reader.read(text.slice(0, end), false)
  expect(withoutLines(reader.read(text, true))).toEqual(withoutLines(readAtOnce(text)))
})

test('finished blocks keep their identity', () => {
  const reader = createAnswerReader()
  const half = reader.read(stress.slice(0, 3000), false)
  const whole = reader.read(stress, true)
  expect(half.length).toBeGreaterThan(12)
  for (const [index, block] of half.slice(0, -2).entries()) expect(whole[index]).toBe(block)
})

test('a text that is replaced is read anew', () => {
  const reader = createAnswerReader()
  reader.read(stress.slice(0, 2000), false)
  expect(visibleText(reader.read('Something *else*', true))).toBe('Somethingelse')
})

test('only the line break is a tag', () => {
  const [table] = readAtOnce('| a |\n|---|\n| one<br/>two <b>three</b> `<br>` |')
  const cell = table!.rows[0]!.tokens.findLast(({ type }) => type === 'inline')!
  expect(cell.children!.map(({ type, content }) => content || type)).toEqual([
    'one',
    'hardbreak',
    'two <b>three</b> ',
    '<br>',
  ])
})

test.each([
  ['table', '| n | square |\n|---|--:|\n', (n: number) => `| ${n} | ${n * n} |\n`],
  ['list', '', (n: number) => `${n + 3}. Item ${n}\n    - and more\n${n === 40 ? '\n' : ''}`],
])('the finished rows of a growing %s are not read again', (_name, head, row) => {
  const text = `${head}${Array.from({ length: 60 }, (_, n) => row(n)).join('')}\nThe end.`
  const reader = createAnswerReader()
  const [half] = reader.read(text.slice(0, text.length / 2), false)
  for (let end = text.length >> 1; end < text.length; end += 7) reader.read(text.slice(0, end), false)
  const whole = reader.read(text, true)
  expect(half!.rows.length).toBeGreaterThan(25)
  for (const [index, known] of half!.rows.slice(0, -2).entries()) expect(whole[0]!.rows[index]).toBe(known)
  expect(withoutLines(whole)).toEqual(withoutLines(readAtOnce(text)))
})
