import { conversation, conversationPage } from '@api/recordSchemas'
import type { Conversation, ConversationListPage } from '@api/records'
import { type MaybeRefOrGetter, toValue } from 'vue'
import {
  type ReactiveFlag,
  type ReactiveId,
  usePrivatePages,
  usePrivateQuery,
} from '../cache/usePrivateQuery'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { toCanonicalConversationId } from './conversationIds'
import { conversationPaging, CONVERSATIONS_PER_PAGE as limit } from './conversationPages'

/** The conversations at the root of a workspace. */
export function useSidebarConversationsQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivatePages<ConversationListPage, number>({ of: workspaceId, enabled }, (uid, id) => ({
    ...conversationPaging,
    queryKey: conversationQueryKeys.sidebar(uid, id),
    follows: [],
    read: (api, page, call) => api.getConversationsForSidebar(id, { page, limit }, call),
    store: { in: 'conversation', as: conversationPage },
  }))
}

export function useFolderConversationsQuery(folderId: ReactiveId) {
  return usePrivatePages<ConversationListPage, number>({ of: folderId }, (uid, id) => ({
    ...conversationPaging,
    queryKey: conversationQueryKeys.folder(uid, id),
    follows: [],
    read: (api, page, call) => api.getConversationsInFolder(id, { page, limit }, call),
  }))
}

/** Server-side search in a workspace. Keeps the previous results while a new keyword loads. */
export function useConversationSearchQuery(workspaceId: ReactiveId, keyword: MaybeRefOrGetter<string>) {
  return usePrivateQuery<Conversation[]>({ of: workspaceId }, (uid, id) => {
    const text = toValue(keyword).trim()
    return {
      queryKey: conversationQueryKeys.search(uid, id, text),
      follows: ['conversation', 'message'],
      read: (api, call) => api.searchConversations(id, { keyword: text }, call),
      enabled: text !== '',
      keepsPreviousData: true,
    }
  })
}

/** One conversation. No data for provisional ids. */
export function useConversationQuery(conversationId: ReactiveId, enabled?: ReactiveFlag) {
  const canonicalId = () => toCanonicalConversationId(toValue(conversationId))
  return usePrivateQuery<Conversation>({ of: canonicalId, enabled }, (uid, id) => ({
    queryKey: conversationQueryKeys.detail(uid, id),
    follows: [],
    read: (api, call) => api.getSingleConversation(id, call),
    store: { in: 'conversation', as: conversation },
  }))
}
