import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { readContent } from './readContent'

const doc = (...lines: JSONContent[][]): JSONContent => ({
  type: 'doc',
  content: lines.map((content) => ({ type: 'paragraph', content })),
})
const text = (value: string): JSONContent => ({ type: 'text', text: value })
const mention: JSONContent = { type: 'mention', attrs: { id: 'm', label: 'Meridian 4', company: 'Halden' } }

test.each([
  ['a pasted row keeps its empty cell', doc([text('Ali\t\t12')]), 'Ali\t\t12'],
  [
    'breaks and paragraphs are lines',
    doc([text('a'), { type: 'hardBreak' }, text('b')], [], [text('c')]),
    'a\nb\n\nc',
  ],
  ['the blanks round a mention become one', doc([text('hello '), mention, text(' world')]), 'hello world'],
  ['a mention alone has no text', doc([mention]), ''],
  ['code keeps its blanks', doc([text('if x:')], [text('    return  y')]), 'if x:\n    return  y'],
  ['also in its first line', doc([], [text('  a')], [text('  b ')]), '  a\n  b'],
  ['one line has none', doc([text('  a')]), 'a'],
  ['nor has the blank after a mention', doc([mention, text(' a')], [text('b')]), 'a\nb'],
  ['a half-space alone is nothing', doc([text(' \u200c')]), ''],
  ['nothing', null, ''],
])('%s', (_, document, expected) => {
  expect(readContent(document).text).toBe(expected)
})

test('mentions are read with their company', () => {
  expect(readContent(doc([mention])).mentions).toEqual([{ id: 'm', label: 'Meridian 4', company: 'Halden' }])
})
