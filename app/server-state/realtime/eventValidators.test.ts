import type { ServiceEvents } from '@api/events'
import { describe, expect, test } from 'vitest'
import { answer, conversation, minute, question } from '../testing/records'
import { validateEvent } from './eventValidators'

const part = { type: 'text-delta', seq: 0, text: 'a' }
const chunk = { conversationId: 'c', aiMessageId: 'm', part }
const lastMessage = { userId: null, content: '', role: 'ASSISTANT', updatedAt: minute(1) }
const folder = {
  id: 'f',
  workspaceId: 'w',
  name: 'Work',
  iconName: 'folder',
  iconColor: 'blue',
  createdAt: minute(0),
  updatedAt: minute(0),
}

describe('an event passes whole or not at all', () => {
  test.each<[keyof ServiceEvents, unknown]>([
    ['conversation:stream_chunk', null],
    ['conversation:stream_chunk', { ...chunk, part: { ...part, seq: 1.5 } }],
    ['conversation:stream_chunk', { ...chunk, part: { ...part, seq: -1 } }],
    ['conversation:stream_chunk', { ...chunk, part: { ...part, type: ' ' } }],
    [
      'conversation:stream_ended',
      { conversationId: 'c', aiMessageId: 'm', buffer: [part, { type: 'text-delta' }] },
    ],
    ['conversation:status_changed', { conversationId: 'c', status: 'SLEEPING' }],
    ['conversation:status_changed', { conversationId: 'local-conversation:1', status: 'IDLE' }],
    ['conversation:message', { conversationId: 'other', message: question() }],
    ['conversation:message', { conversationId: 'conversation', message: { ...question(), userId: '' } }],
    ['conversation:message', { conversationId: 'conversation', message: { ...answer(), role: 'SYSTEM' } }],
    [
      'conversation:message',
      { conversationId: 'conversation', message: { ...answer(), createdAt: 'yesterday' } },
    ],
    ['conversation:created', { conversation: { ...conversation(), isPinned: 'no' } }],
    ['folders:updated', { action: 'RENAMED', folder }],
    [
      'conversation:message_reaction_added',
      { conversationId: 'c', messageId: 'm', reaction: { emoji: 'x' } },
    ],
  ])('%s is dropped: %j', (name, payload) => {
    expect(validateEvent(name, payload)).toBeNull()
  })

  test('what is not part of the event stays behind', () => {
    const activity = { conversationId: 'c', workspaceId: 'w', lastMessage }
    expect(
      validateEvent('conversation:activity_updated', {
        ...activity,
        secret: 1,
        lastMessage: { ...lastMessage, secret: 1 },
      }),
    ).toEqual(activity)
    expect(
      validateEvent('conversation:status_changed', { conversationId: 'c', status: 'BUSY', askedModel: '' }),
    ).toEqual({ conversationId: 'c', status: 'BUSY' })
    expect(validateEvent('folders:updated', { action: 'CREATED', folder })).toEqual({
      action: 'CREATED',
      folder,
    })
  })

  test('parts and messages keep every member, and a token count becomes text', () => {
    const tool = { type: 'tool-call', seq: 3, toolCallId: 't', input: { q: 1 } }
    expect(validateEvent('conversation:stream_chunk', { ...chunk, part: tool })?.part).toEqual(tool)
    const message = { ...answer(), tokenCount: 1234, extra: true }
    expect(
      validateEvent('conversation:message', { conversationId: 'conversation', message })?.message,
    ).toEqual({
      ...message,
      tokenCount: '1234',
    })
  })
})
