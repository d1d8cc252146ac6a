import { expect, test } from 'vitest'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { createTranscriptMessages } from './toTranscriptMessages'

const answer = (fields: object = {}) =>
  ({
    id: 'a',
    role: 'ASSISTANT',
    status: 'PENDING',
    content: 'Fri',
    contentParts: [],
    createdAt: '2026-01-10T09:00:00Z',
    updatedAt: '2026-01-10T09:00:00Z',
    streamRevision: 'live:1',
    ...fields,
  }) as unknown as ChatMessage

test('a message keeps its record until something visible changes', () => {
  const toTranscriptMessages = createTranscriptMessages()
  const live = { liveId: 'a', durations: new Map() }
  const [first] = toTranscriptMessages([answer()], live)
  expect(toTranscriptMessages([answer()], live)[0]).toBe(first)

  const [grown] = toTranscriptMessages([answer({ content: 'Friday', streamRevision: 'live:2' })], live)
  expect(grown).not.toBe(first)
  expect(grown).toMatchObject({ content: 'Friday', isStreaming: true })
  expect(toTranscriptMessages([answer({ streamRevision: 'live:2' })], { ...live, liveId: null })[0]).not.toBe(
    grown,
  )
})

test.each([
  ['an edited question shows its new text', { content: 'After' }],
  ['a colleague who has changed their name is shown under the new one', { userName: 'Omid Karimi' }],
])('%s at once', (_, change) => {
  const toTranscriptMessages = createTranscriptMessages()
  const nothingLive = { liveId: null, durations: new Map() }
  const before = { role: 'USER', content: 'Before', userName: 'Omid' }
  toTranscriptMessages([answer(before)], nothingLive)
  expect(toTranscriptMessages([answer({ ...before, ...change })], nothingLive)).toMatchObject([change])
})

test.each([
  [
    'while it is written, what has streamed',
    { activeStreamBuffer: [{ type: 'text-delta', seq: 1 }] },
    'text-delta',
  ],
  [
    'afterwards, what is stored',
    { status: 'COMPLETED', activeStreamBuffer: [{ type: 'text-delta', seq: 1 }] },
    'text',
  ],
])('an answer holds %s', (_, fields, type) => {
  const [record] = createTranscriptMessages()(
    [answer({ contentParts: [{ type: 'text', text: 'Friday' }], ...fields })],
    { liveId: null, durations: new Map() },
  )
  expect(record!.contentParts.map((part) => part.type)).toEqual([type])
})
