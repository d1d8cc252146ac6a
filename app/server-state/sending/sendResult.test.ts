import { QueryClient } from '@tanstack/vue-query'
import { expect, test } from 'vitest'
import { type ConversationPages, flattenConversationPages } from '../conversations/conversationPages'
import { moveConversationInCache } from '../conversations/conversationWriters'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { answer, conversation, question } from '../testing/records'
import { applySendResult } from './sendResult'

test('a late response does not take a conversation back to the list that it was moved from', async () => {
  const cache = new QueryClient()
  const sidebar = conversationQueryKeys.sidebar('sara', 'workspace')
  const folder = conversationQueryKeys.folder('sara', 'folder')
  const page = (conversations = [conversation()]) => ({
    pages: [{ conversations, totalPages: 1 }],
    pageParams: [1],
  })
  cache.setQueryData(sidebar, page())
  cache.setQueryData(folder, page([]))
  const move = { conversationId: 'conversation', parentId: 'folder' }
  await moveConversationInCache(cache, 'sara', move)

  const result = {
    trackingId: 'late',
    conversation: conversation(),
    userMessage: question(),
    assistantMessage: answer({ status: 'PENDING', content: '' }),
  }
  applySendResult(cache, 'sara', { result, isNewConversation: false, workspaceId: 'workspace' })
  const rows = (queryKey: readonly unknown[]) =>
    flattenConversationPages(cache.getQueryData<ConversationPages>(queryKey))
  expect(rows(sidebar)).toEqual([])
  expect(rows(folder)).toMatchObject([{ parentId: 'folder', lastMessage: { content: question().content } }])
})
