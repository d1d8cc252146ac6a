import { expect, test } from 'vitest'
import { buildTranscriptRows, type TranscriptMessage } from '../transcript-rows/transcriptRows'
import { buildMessageIndexGroups, indexKeyAtRow, messageIndexLabel, messageIndexReply } from './messageIndex'

test('own messages by day, each question with the answer that follows it', () => {
  const message = (id: string, role: string, askFrom: string | null, hour: number) =>
    ({
      id,
      role,
      askFrom,
      content: `text of ${id}`,
      createdAt: new Date(2026, 0, 10, hour).toISOString(),
    }) as TranscriptMessage
  const rows = buildTranscriptRows([
    message('question', 'USER', 'meridian', 9),
    message('comment', 'USER', null, 10),
    message('answer', 'ASSISTANT', null, 11),
    message('next day', 'USER', 'meridian', 30),
  ])
  const groups = buildMessageIndexGroups(rows)

  expect(
    groups.map((group) =>
      group.entries.map(({ messageId, reply, isComment }) => [messageId, reply, isComment]),
    ),
  ).toEqual([
    [
      ['question', 'text of answer', false],
      ['comment', '', true],
    ],
    [['next day', '', false]],
  ])
  expect(indexKeyAtRow(groups, 0)).toBeNull()
  expect(indexKeyAtRow(groups, 3)).toBe('message:comment')
  expect(indexKeyAtRow(groups, 99)).toBe('message:next day')
})

test.each([
  ['## 1. **Bold** and `code`', 'Bold and code'],
  ['\n```ts\nconst a = 1\n```', 'const a = 1'],
  ['- [a link](https://example.org) ![image](x.png) ~~gone~~', 'a link gone'],
  ['x'.repeat(90), 'x'.repeat(90)],
  [`${'x'.repeat(60)} ${'y'.repeat(60)}`, `${'x'.repeat(60)}…`],
  [`${'x'.repeat(54)} ${'y'.repeat(60)}`, `${'x'.repeat(54)} ${'y'.repeat(35)}…`],
  ['', ''],
])('the label of %j', (text, label) => {
  expect(messageIndexLabel(text)).toBe(label)
})

test.each([
  ['# Title\n\nFirst.\n```\ncode\n```\nafter', 'Title\nFirst.'],
  ['```\ncode\n```', ''],
  [`${'x'.repeat(219)}\ny\nz`, `${'x'.repeat(219)}\ny`.slice(0, 220).trimEnd().concat('…')],
])('the reply preview of %j', (text, reply) => {
  expect(messageIndexReply(text)).toBe(reply)
})
