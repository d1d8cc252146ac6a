import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { joinDocuments } from './joinDocuments'
import { readContent } from './readContent'

const mention = (id: string): JSONContent => ({ type: 'mention', attrs: { id, label: id } })
const doc = (text: string, ...rest: JSONContent[]): JSONContent => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text }, ...rest] }],
})

test.each([
  ['nothing typed', null, doc('queued', mention('b')), 'queued', ['b']],
  ['both asking', doc('typed', mention('a')), doc('queued', mention('b')), 'typed\nqueued', ['a']],
  ['only the queued one asking', doc('typed'), doc('queued', mention('b')), 'typed\nqueued', ['b']],
])('%s', (_, typed, returned, text, asked) => {
  const joined = readContent(joinDocuments(typed, returned))
  expect([joined.text, joined.mentions.map(({ id }) => id)]).toEqual([text, asked])
})
