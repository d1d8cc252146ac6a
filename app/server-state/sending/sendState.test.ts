import type { Message } from '@api/records'
import { beforeEach, describe, expect, test } from 'vitest'
import { isSameConversation, resolveAdoptedConversationId } from '../conversations/conversationIds'
import { withProvisionalRows } from '../conversations/provisionalRows'
import { answer, conversation, minute, permutations, question, snapshot } from '../testing/records'
import { assembleTranscriptMessages } from './assembleTranscript'
import { composerStatusFor } from './composerStatus'
import type { SendSnapshot } from './sendSnapshot'
import { createMessageSendState, type MessageSendState } from './sendState'
import { userLocationOptions } from './userLocation'

let sends: MessageSendState
beforeEach(() => {
  sends = createMessageSendState()
  sends.setOwner('sara')
})

const begin = (fields: Partial<SendSnapshot> = {}) => sends.lifecycle.begin(snapshot(fields))
const acknowledge = (trackingId: string, messages: Message[] = [question()]) =>
  sends.acknowledge({ ownerUid: 'sara', trackingId, canonicalConversationId: 'conversation', messages })
const transcript = (serverMessages: Message[], conversationId = 'conversation') =>
  assembleTranscriptMessages({
    serverMessages,
    operations: sends.lifecycle.list(),
    acknowledged: sends.acknowledgedMessages,
    conversationId,
    viewerUid: 'sara',
  })

describe('a sent message', () => {
  test('is one row with one key, from the key press to the stored history', () => {
    const { localMessageId, currentTrackingId } = begin()
    const row = { content: 'Why is the sky blue?', localMessageId }
    expect(transcript([])).toMatchObject([{ ...row, status: 'PENDING', userId: 'sara' }])
    acknowledge(currentTrackingId)
    acknowledge(currentTrackingId, [question(), answer()])
    expect(transcript([])).toMatchObject([{ ...row, id: 'question' }, { id: 'answer' }])
    expect(transcript([question(), answer()])).toMatchObject([{ ...row, id: 'question' }, { id: 'answer' }])
    sends.confirmStored('conversation', new Set(['question', 'answer']))
    expect(transcript([question()])).toMatchObject([row])
    // Deleted elsewhere: it doesn't come back.
    expect(transcript([])).toEqual([])
  })

  test('stands before answers that may be its own, and after answers that are not', () => {
    begin({ content: 'Next' })
    const list = transcript([question(), answer(), answer({ id: 'early', replyTo: 'unknown' })])
    expect(list.map(({ id, content }) => (id.startsWith('local') ? content : id))).toEqual([
      'question',
      'answer',
      'Next',
      'early',
    ])
  })

  test('waits while another answer runs, but is not sent for ever', () => {
    const { localMessageId } = begin()
    const isBusy = { kind: 'rejected', code: 'conversation-busy' } as const
    const statuses = Array.from({ length: 6 }, () => {
      sends.lifecycle.recordFailure(sends.lifecycle.get(localMessageId)!.currentTrackingId, isBusy)
      const { status } = transcript([])[0]!
      sends.lifecycle.requestRetry(localMessageId)
      return status
    })
    expect(statuses).toEqual([...Array(5).fill('PENDING'), 'FAILED'])
  })

  test('whose deletion was confirmed is never restored', () => {
    acknowledge(begin().currentTrackingId)
    const ids = new Set(['question'])
    const records = sends.forgetMessages('conversation', ids, { confirmed: false })
    sends.restoreMessages(records)
    expect(transcript([])).toHaveLength(1)
    sends.forgetMessages('conversation', ids)
    sends.restoreMessages(records)
    expect(transcript([])).toEqual([])
  })
})

describe('a new conversation', () => {
  test('is adopted once, under the name that the service gives it', () => {
    const { conversationId, currentTrackingId } = begin({ conversationId: null, title: 'The sky' })
    expect(acknowledge(currentTrackingId)).toMatchObject({ seedWorkspaceId: 'workspace' })
    expect(resolveAdoptedConversationId(conversationId)).toBe('conversation')
    expect(isSameConversation(conversationId, 'conversation')).toBe(true)
    expect(sends.titleOverrides.get('conversation')).toBe('The sky')
  })

  test('shows its first question once, in whatever order events, response and failures come', () => {
    const steps = {
      created: (trackingId: string) =>
        sends.adoptCreatedConversation({
          ownerUid: 'sara',
          trackingId,
          canonicalConversationId: 'conversation',
        }),
      message: (trackingId: string) => acknowledge(trackingId),
      response: (trackingId: string) => acknowledge(trackingId, [question(), answer()]),
      timeout: (trackingId: string) => sends.lifecycle.recordFailure(trackingId, { kind: 'unknown' }),
      refusal: (trackingId: string) => sends.lifecycle.recordFailure(trackingId, { kind: 'rejected' }),
    }
    for (const order of permutations(Object.keys(steps) as (keyof typeof steps)[])) {
      sends.setOwner(null)
      sends.setOwner('sara')
      const { conversationId, localMessageId, currentTrackingId } = begin({ conversationId: null })
      for (const step of order) {
        steps[step](currentTrackingId)
        const shownId = resolveAdoptedConversationId(conversationId) ?? conversationId
        const questions = transcript([], shownId).filter(({ role }) => role === 'USER')
        expect(questions, `${step} of ${order}`).toMatchObject([{ localMessageId }])
      }
      expect(composerStatusFor(sends.lifecycle.list(), 'conversation', 'IDLE')).toBe('idle')
    }
  })

  test('has one row in its list, with the title of its first message', () => {
    const { currentTrackingId } = begin({ conversationId: null, title: 'The sky' })
    const rows = (...conversations: ReturnType<typeof conversation>[]) =>
      withProvisionalRows(conversations, sends.lifecycle.list(), {
        workspaceId: 'workspace',
        parentId: 'workspace',
        titleOverrides: sends.titleOverrides,
        placeholderTitles: ['New conversation'],
      })
    expect(rows()).toMatchObject([{ kind: 'provisional', title: 'The sky', status: 'PENDING' }])
    const created = {
      ownerUid: 'sara',
      trackingId: currentTrackingId,
      canonicalConversationId: 'conversation',
    }
    sends.adoptCreatedConversation(created)
    expect(rows(conversation({ title: 'New conversation' }))).toMatchObject([
      { kind: 'canonical', title: 'The sky' },
    ])
    acknowledge(currentTrackingId)
    expect(rows(conversation({ title: 'Blue' }))).toMatchObject([{ kind: 'canonical', title: 'Blue' }])
  })
})

test('nothing of one user is there for the next', () => {
  const { currentTrackingId } = begin({ conversationId: null })
  acknowledge(currentTrackingId)
  sends.setOwner('omid')
  expect(sends.lifecycle.list()).toEqual([])
  expect(transcript([])).toEqual([])
  expect(sends.titleOverrides.size).toBe(0)
  expect(acknowledge(currentTrackingId)).toBeUndefined()
})

test('the composer waits while anything of the conversation is sent or answered', () => {
  const { currentTrackingId } = begin()
  const status = (id: string, of?: 'IDLE' | 'BUSY' | 'STREAMING') =>
    composerStatusFor(sends.lifecycle.list(), id, of)
  expect(status('conversation', 'IDLE')).toBe('busy')
  expect(status('other', 'IDLE')).toBe('idle')
  acknowledge(currentTrackingId, [question({ createdAt: minute(0) })])
  expect([
    status('conversation'),
    status('conversation', 'BUSY'),
    status('conversation', 'STREAMING'),
  ]).toEqual(['idle', 'busy', 'streaming'])
})

test('a question that failed lets the next one go, although its request is still open', () => {
  const { currentTrackingId } = begin()
  sends.lifecycle.recordFailure(currentTrackingId, { kind: 'unknown', code: 'ack-timeout', message: null })
  expect(composerStatusFor(sends.lifecycle.list(), 'conversation', 'IDLE', () => true)).toBe('idle')
})

test.each([
  ['America/Argentina/Buenos_Aires', 'Buenos Aires (timezone: America/Argentina/Buenos_Aires)'],
  ['UTC', 'UTC (timezone: UTC)'],
])('the place told for %s', (zone, value) => {
  expect(userLocationOptions(zone)).toEqual([{ headers: { 'x-user-location': value } }])
  expect(userLocationOptions('')).toEqual([])
})

test('a question that is replaced before its own response does not come back, and its row keeps its key', () => {
  const { localMessageId, currentTrackingId } = begin()
  acknowledge(currentTrackingId)
  sends.forgetReplacedMessages('conversation', new Set(['question', 'answer']))
  acknowledge(currentTrackingId, [question(), answer()])
  expect(transcript([])).toEqual([])
  const asked = question({ id: 'again' })
  sends.replaceMessageIdentity(asked, 'question')
  acknowledge(currentTrackingId, [question(), answer()])
  expect(transcript([asked])).toMatchObject([{ id: 'again', localMessageId }])
})
