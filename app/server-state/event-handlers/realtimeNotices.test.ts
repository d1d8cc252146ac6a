import type { ConversationStatusEvent, ServiceEvents } from '@api/events'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import { useUnreadLedger } from '../conversations/useUnreadLedger'
import { type NoticeBoard, showNoticesOn } from '../notices/noticeBoard'
import { forgetConversationState } from '../removal/forgotten'
import { createRealtimeNotices, type RealtimeNotices } from './realtimeNotices'

const shownConversationId = shallowRef<string | null>(null)
const settledUid = shallowRef<string | null>('sara')
const { isUnread } = useUnreadLedger()
const board = { answerFinished: vi.fn(), answerFailed: vi.fn(), dismissAnswer: vi.fn() }
let notices: RealtimeNotices

const hear = (status: ConversationStatusEvent['status'], fields: Partial<ConversationStatusEvent> = {}) =>
  notices.onConversationStatusChanged({ conversationId: 'sky', status, ...fields })
const hearEnd = () =>
  notices.onConversationStreamEnded({ conversationId: 'sky', aiMessageId: 'answer', buffer: [] })

beforeEach(() => {
  vi.clearAllMocks()
  showNoticesOn(board as unknown as NoticeBoard)
  shownConversationId.value = null
  notices = createRealtimeNotices({ shownConversationId, settledUid })
  return () => notices.dispose()
})

test('an answer that finishes elsewhere is announced and unread until its conversation is opened', async () => {
  hear('BUSY', { askedModel: 'lark-2' })
  hear('STREAMING')
  hearEnd()
  hear('IDLE')
  expect(board.answerFinished).toHaveBeenCalledExactlyOnceWith('sky', 'lark-2')
  expect(isUnread('sky')).toBe(true)
  shownConversationId.value = 'sky'
  await nextTick()
  expect(board.dismissAnswer).toHaveBeenCalledWith('sky')
  expect(isUnread('sky')).toBe(false)
})

test('an answer that fails elsewhere is announced as failed, and the next one as an answer', () => {
  hear('BUSY')
  notices.onConversationStreamErrored({ conversationId: 'sky' } as ServiceEvents['conversation:stream_error'])
  hear('IDLE')
  expect(board.answerFailed).toHaveBeenCalledExactlyOnceWith('sky')
  expect(board.answerFinished).not.toHaveBeenCalled()
  expect(isUnread('sky')).toBe(true)
  hear('BUSY')
  hear('IDLE')
  expect(board.answerFinished).toHaveBeenCalledOnce()
})

test('a deleted conversation has answered nobody', () => {
  hear('BUSY')
  hear('IDLE')
  forgetConversationState('sky', true)
  expect(board.dismissAnswer).toHaveBeenCalledWith('sky')
  expect(isUnread('sky')).toBe(false)
})

test('nobody is told of an answer whose end they saw, or whose beginning nobody knows', () => {
  hear('IDLE')
  shownConversationId.value = 'sky'
  hear('BUSY', { parentMessageId: 'first' })
  hearEnd()
  shownConversationId.value = 'other'
  hear('IDLE')
  expect(board.answerFinished).not.toHaveBeenCalled()
})

test('having seen one answer says nothing about the next', () => {
  shownConversationId.value = 'sky'
  hear('BUSY', { parentMessageId: 'first', askedModel: 'lark-2' })
  hearEnd()
  hear('BUSY', { parentMessageId: 'second' })
  shownConversationId.value = 'other'
  hear('IDLE')
  expect(board.answerFinished).toHaveBeenCalledExactlyOnceWith('sky', undefined)
})

test('the next person is told nothing of what the last one asked', async () => {
  hear('BUSY')
  settledUid.value = 'omid'
  await nextTick()
  hear('IDLE')
  expect(board.answerFinished).not.toHaveBeenCalled()
})
