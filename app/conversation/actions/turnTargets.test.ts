import { describe, expect, it } from 'vitest'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { editTargetOf, laterMessages, regenerateTargetOf } from './turnTargets'

const message = (fields: object) =>
  ({
    status: 'COMPLETED',
    contentParts: [],
    createdAt: '2026-01-01T00:00:00Z',
    ...fields,
  }) as unknown as ChatMessage

const file = { type: 'file', data: 'https://files.test/f1.pdf', mediaType: 'application/pdf' }
const question = (fields: object = {}) =>
  message({ id: 'q', role: 'USER', userId: 'me', content: ' Why? ', askFrom: 'OLD', ...fields })
const answer = (fields: object = {}) =>
  message({ id: 'a', role: 'ASSISTANT', replyTo: 'q', modelName: 'NEW', content: 'So.', ...fields })
const turns = (...messages: ChatMessage[]) => ({ messages, uid: 'me' })

describe('an own question', () => {
  it('is edited with its files, and with the model that answered last', () => {
    const messages = turns(
      question({ contentParts: [file] }),
      answer(),
      answer({ id: 'b', modelName: 'NEWER' }),
    )
    expect(editTargetOf('q', messages)).toMatchObject({
      content: ' Why? ',
      askFrom: 'NEWER',
      attachments: [{ id: 'f1', name: 'f1', mediaType: 'application/pdf', status: 'ready' }],
    })
    expect(editTargetOf('q', turns(question(), answer({ modelName: ' ' })))?.askFrom).toBe('OLD')
  })

  it.each([
    ["somebody else's", { userId: 'other' }],
    ['still on its way', { status: 'PENDING' }],
    ['a comment', { askFrom: null }],
    ['empty', { content: '' }],
  ])('stays as it is when it is %s', (_, fields) => {
    expect(editTargetOf('q', turns(question(fields), answer()))).toBeNull()
  })
})

describe('an answer', () => {
  it('is written anew from its question', () => {
    expect(regenerateTargetOf('a', turns(question({ contentParts: [file] }), answer()))).toEqual({
      userMessageId: 'q',
      content: 'Why?',
      attachmentIds: ['f1'],
      requiresAttachments: true,
    })
  })

  it('without `replyTo` belongs to the question before it', () => {
    const messages = turns(question(), question({ id: 'c', askFrom: null }), answer({ replyTo: null }))
    expect(regenerateTargetOf('a', messages)?.userMessageId).toBe('q')
  })

  it.each([
    ["to somebody else's question", { userId: 'other' }, false],
    ['to an empty question', { content: ' ' }, false],
    ['to the longest question', { content: ` ${'x'.repeat(20_480)} ` }, true],
    ['to a longer one', { content: 'x'.repeat(20_481) }, false],
  ])('%s', (_, fields, isPossible) => {
    expect(regenerateTargetOf('a', turns(question(fields), answer())) !== null).toBe(isPossible)
  })
})

it('takes along what follows the turn, but not what never arrived', () => {
  const comment = (fields: object = {}) => question({ id: 'c', askFrom: null, ...fields })
  const messages = [question(), comment(), answer(), answer({ id: 'b', replyTo: 'c' })]
  expect(laterMessages('q', messages)).toHaveLength(2)
  expect(laterMessages('q', [question(), answer(), comment({ sendFailure: {} })])).toEqual([])
  const unlinked = answer({ replyTo: undefined })
  const later = question({ id: 'r' })
  expect(laterMessages('q', [question(), comment(), unlinked, later, unlinked, unlinked])).toHaveLength(4)
})
