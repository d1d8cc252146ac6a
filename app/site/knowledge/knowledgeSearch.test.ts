import { expect, test } from 'vitest'
import { LOCALES } from '@/foundation/i18n/locales'
import { KNOWLEDGE_ARTICLES } from './articles'
import { markdownToPlainText, rankKnowledgeResults } from './knowledgeSearch'

const articles = [
  { title: 'Folders', summary: 'Order', keywords: [], plainBody: 'Pins stay on top (always). كَتَبَ' },
  { title: 'Pins', summary: 'Café', keywords: ['favourite'], plainBody: 'A short body' },
]
const search = (query: string) =>
  rankKnowledgeResults(articles, query).map(({ article, rank }) => `${article.title} ${rank}`)

test.each([
  ['  ', ['Folders 0', 'Pins 0']],
  ['pins', ['Pins 0', 'Folders 1']],
  ['cafe FAVOURITE', ['Pins 0']],
  ['folders top', ['Folders 1']],
  ['(', ['Folders 1']],
  ['<b>', []],
  ['pins '.repeat(2000), ['Pins 0', 'Folders 1']],
])('query %#', (query, found) => expect(search(query)).toEqual(found))

test('plain text keeps the words of links and drops code and marks', () => {
  const markdown = '## Title\r\n- **bold** [link](/a) ![alt](/b) `code`\n```js\nx\n```\n> end'
  expect(markdownToPlainText(markdown)).toBe('Title bold link alt end')
})

test.each(LOCALES)('English keywords find the article in $name', ({ code }) => {
  const text = KNOWLEDGE_ARTICLES['context-compaction'].text[code]
  const [result] = rankKnowledgeResults([{ ...text, plainBody: '' }], 'context window')
  expect(result?.rank).toBe(0)
})

test.each([
  ['fa', 'خلاصه\u200cسازی'],
  ['fa', 'پنجره\u200cی زمينه'],
  ['ar', 'السیاق'],
] as const)('spellings of other keyboards find the article in %s', (locale, query) => {
  const text = KNOWLEDGE_ARTICLES['context-compaction'].text[locale]
  expect(rankKnowledgeResults([{ ...text, plainBody: '' }], query)).toHaveLength(1)
})
