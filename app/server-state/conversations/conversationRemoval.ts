import type { Conversation } from '@api/records'
import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { changeJournalOf } from '../cache/changeJournal'
import { persistenceOf, persistQueries } from '../cache/persistence'
import { removeWhenUnobserved } from '../cache/removeWhenUnobserved'
import { conversationQueryKeys, parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys, parseMessageQueryKey } from '../query-keys/messageQueryKeys'
import { mayHoldConversation, removeConversation } from './conversationCopies'
import type { ConversationPages } from './conversationPages'
import { forgetConversationPending, LIST_LAG_MS, purgePersistedConversation } from './conversationWriters'
import { refetchShiftedLists } from './listRefresh'

export type ConversationRows = ConversationPages | Conversation[]

export function conversationRemoval(uid: string, conversationId: string) {
  return {
    uid,
    conversationId,
    concerns(queryKey: QueryKey) {
      const kind = parseConversationQueryKey(queryKey)?.kind
      return kind !== 'detail' && mayHoldConversation(queryKey, uid, conversationId)
    },
    apply: (data: ConversationRows): ConversationRows =>
      Array.isArray(data)
        ? data.filter(({ id }) => id !== conversationId)
        : removeConversation(data, conversationId),
  }
}

/** Removes a conversation from the query cache and from IndexedDB. */
export async function dropConversation(queryClient: QueryClient, uid: string, conversationId: string) {
  forgetConversationPending(queryClient, uid, conversationId)
  changeJournalOf(queryClient).write<ConversationRows>({
    ...conversationRemoval(uid, conversationId),
    lagMs: LIST_LAG_MS,
  })
  removeWhenUnobserved(queryClient, ({ queryKey }) => belongsToConversation(queryKey, uid, conversationId))
  refetchShiftedLists(queryClient, uid)
  await Promise.all([
    purgePersistedConversation(queryClient, uid, conversationId),
    persistenceOf(queryClient).message.removePersistedQueries({
      queryKey: messageQueryKeys.histories(uid),
      predicate: ({ queryKey }) => belongsToConversation(queryKey, uid, conversationId),
      invalidationKey: `conversation-cold:${uid}:${conversationId}`,
    }),
  ])
  await persistQueries(queryClient, { queryKey: conversationQueryKeys.lists(uid) })
}

function belongsToConversation(queryKey: QueryKey, uid: string, conversationId: string) {
  const key = parseConversationQueryKey(queryKey) ?? parseMessageQueryKey(queryKey)
  return key?.uid === uid && 'conversationId' in key && key.conversationId === conversationId
}
