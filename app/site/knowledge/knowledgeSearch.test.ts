import { expect, test } from 'vitest'
import { KNOWLEDGE_ARTICLES, knowledgeContentLocale } from './articles'
import {
  buildKnowledgeIndex,
  markdownToPlainText,
  normalizeKnowledgeText,
  rankKnowledgeResults,
} from './knowledgeSearch'

const index = buildKnowledgeIndex([
  { title: 'Folders', summary: 'Order', keywords: [], plainBody: 'Pins stay on top (always). كَتَبَ' },
  { title: 'Pins', summary: 'Café', keywords: ['favourite'], plainBody: 'A short body' },
])
const search = (query: string) =>
  rankKnowledgeResults(index, query).map(({ article, rank }) => `${article.title} ${rank}`)

test.each([
  ['أإآٱ', 'اااا'],
  ['٣۳', '33'],
  ['مـدرسةٌ على', 'مدرسه علي'],
  ['  CAFÉ\n au ', 'cafe au'],
  ['یک\u200cجا', 'یک\u200cجا'],
])('%j is searched as %j', (text, folded) => expect(normalizeKnowledgeText(text)).toBe(folded))

test.each([
  ['  ', ['Folders 0', 'Pins 0']],
  ['pins', ['Pins 0', 'Folders 1']],
  ['cafe FAVOURITE', ['Pins 0']],
  ['folders top', ['Folders 1']],
  ['(', ['Folders 1']],
  ['<b>', []],
  ['pins '.repeat(2000), ['Pins 0', 'Folders 1']],
])('query %#', (query, found) => expect(search(query)).toEqual(found))

test('the excerpt marks the query as typed, and nothing where only folding matched', () => {
  const marked = (query: string) =>
    rankKnowledgeResults(index, query)[0]?.excerpt?.segments.filter(({ match }) => match)
  expect(marked('TOP')).toEqual([{ text: 'top', match: true }])
  expect(marked('كتب')).toEqual([])
})

test('plain text keeps the words of links and drops code and marks', () => {
  const markdown = '## Title\r\n- **bold** [link](/a) ![alt](/b) `code`\n```js\nx\n```\n> end'
  expect(markdownToPlainText(markdown)).toBe('Title bold link alt end')
})

test.each(['fa-IR', 'ES-mx', 'ar', 'ja', 'vi', 'de'])('English keywords find the article in %s', (code) => {
  const text = KNOWLEDGE_ARTICLES['context-compaction'].text[knowledgeContentLocale(code)]
  const [result] = rankKnowledgeResults(buildKnowledgeIndex([{ ...text, plainBody: '' }]), 'context window')
  expect(result?.rank).toBe(0)
})
