import type { Conversation, ConversationListPage } from '@api/records'
import { type InfiniteData, QueryClient } from '@tanstack/vue-query'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { conversation, minute } from '../testing/records'
import {
  applyConversationActivity,
  applyConversationStatus,
  applyConversationTitleUpdate,
  insertCreatedConversation,
  moveConversationInCache,
} from './conversationWriters'

const sidebar = conversationQueryKeys.sidebar('sara', 'workspace')
const folder = conversationQueryKeys.folder('sara', 'folder')
let cache: QueryClient

beforeEach(() => {
  cache = new QueryClient()
})

const page = (...conversations: Conversation[]) => ({
  pages: [{ conversations, totalPages: 1 }],
  pageParams: [1],
})
const rows = (queryKey: readonly unknown[]) =>
  cache.getQueryData<InfiniteData<ConversationListPage>>(queryKey)?.pages.flatMap((one) => one.conversations)

/** Starts a list request. Call the result to respond to it. */
function readSidebar() {
  let answer: (data: ReturnType<typeof page>) => void = () => {}
  const queryFn = () => new Promise<ReturnType<typeof page>>((resolve) => (answer = resolve))
  const reading = cache.fetchQuery({ queryKey: sidebar, queryFn })
  return (...conversations: Conversation[]) => {
    answer(page(...conversations))
    return reading
  }
}

describe('a list read that was under way', () => {
  test('does not undo what events have said meanwhile', async () => {
    cache.setQueryData(sidebar, page(conversation()))
    insertCreatedConversation(cache, 'sara', conversation({ id: 'old' }))
    const finish = readSidebar()
    applyConversationTitleUpdate(cache, 'sara', { conversationId: 'conversation', title: 'New' })
    applyConversationStatus(cache, 'sara', { conversationId: 'conversation', status: 'BUSY' })
    applyConversationStatus(cache, 'sara', { conversationId: 'conversation', status: 'IDLE' })
    insertCreatedConversation(cache, 'sara', conversation({ id: 'created' }))
    await finish(conversation({ status: 'STREAMING' }))
    expect(rows(sidebar)).toMatchObject([{ id: 'created' }, { id: 'old' }, { title: 'New', status: 'IDLE' }])
  })

  test('a later read is believed, but for a created row that it may still lack for a while', async () => {
    vi.useFakeTimers()
    cache.setQueryData(sidebar, page(conversation()))
    insertCreatedConversation(cache, 'sara', conversation({ id: 'created' }))
    applyConversationTitleUpdate(cache, 'sara', { conversationId: 'conversation', title: 'New' })
    await readSidebar()(conversation({ title: 'Newer' }))
    expect(rows(sidebar)).toMatchObject([{ id: 'created' }, { title: 'Newer' }])
    vi.advanceTimersByTime(10_000)
    await readSidebar()(conversation())
    expect(rows(sidebar)).toHaveLength(1)
    vi.useRealTimers()
  })

  test('a created row comes back as events have changed it, and only until a read has shown it', async () => {
    cache.setQueryData(sidebar, page())
    insertCreatedConversation(cache, 'sara', conversation({ status: 'BUSY' }))
    applyConversationStatus(cache, 'sara', { conversationId: 'conversation', status: 'IDLE' })
    await readSidebar()()
    expect(rows(sidebar)).toMatchObject([{ status: 'IDLE' }])
    await readSidebar()(conversation())
    await readSidebar()()
    expect(rows(sidebar)).toEqual([])
  })
})

test('the later of two last messages stays, in whatever order they come', async () => {
  cache.setQueryData(sidebar, page(conversation()))
  for (const at of [2, 3, 1]) {
    const lastMessage = { userId: null, content: `${at}`, role: 'ASSISTANT' as const, updatedAt: minute(at) }
    applyConversationActivity(cache, 'sara', { conversationId: 'conversation', lastMessage })
  }
  expect(rows(sidebar)).toMatchObject([{ lastMessage: { content: '3' } }])
})

test('a moved conversation stands in its new list alone', async () => {
  cache.setQueryData(sidebar, page(conversation()))
  cache.setQueryData(folder, page())
  await moveConversationInCache(cache, 'sara', { conversationId: 'conversation', parentId: 'folder' })
  expect(rows(sidebar)).toEqual([])
  expect(rows(folder)).toMatchObject([{ parentId: 'folder' }])
  await moveConversationInCache(cache, 'sara', { conversationId: 'conversation', parentId: null })
  expect(rows(sidebar)).toMatchObject([{ parentId: 'workspace' }])
  expect(rows(folder)).toEqual([])
})

test('without a workspace there is no list to show a created conversation in', () => {
  const stray = conversation({ workspaceId: '', parentId: 'folder' })
  expect(insertCreatedConversation(cache, 'sara', stray)).toBe(false)
  cache.setQueryData(folder, page(conversation({ id: 'other', parentId: 'folder' })))
  expect(insertCreatedConversation(cache, 'sara', stray)).toBe(true)
  expect(rows(folder)).toHaveLength(2)
})
