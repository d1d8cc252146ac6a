import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import type { Query, QueryClient } from '@tanstack/vue-query'
import { changeJournalOf } from '../cache/changeJournal'
import { readAgain } from '../cache/readAgain'
import { conversationQueryKeys, parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { cachedCopiesOf } from './conversationCopies'
import { type ConversationPages, hasUnloadedPages } from './conversationPages'
import { patchConversation, persistConversationRecords, placeConversation } from './conversationWriters'

interface RefreshServices {
  api: OmbrixClient
  queryClient: QueryClient
}

/** Deleting a folder sends one event per conversation. */
const REFETCH_DELAY_MS = 200

interface Refetch {
  queries: Set<Query>
  timer?: ReturnType<typeof setTimeout>
}

const refetches = new WeakMap<QueryClient, Refetch>()

/**
 * After a row was removed or moved, unloaded rows shift into the loaded pages. Fully loaded lists need no
 * refetch, unless one is running: it may have read a row's new page before the row was there.
 */
export function refetchShiftedLists(queryClient: QueryClient, uid: string) {
  const { queries, timer }: Refetch = refetches.get(queryClient) ?? { queries: new Set() }
  for (const query of queryClient.getQueryCache().findAll({ queryKey: conversationQueryKeys.lists(uid) })) {
    const { state } = query
    const data = state.data as ConversationPages | undefined
    if (state.fetchStatus !== 'idle' || hasUnloadedPages(data)) queries.add(query)
  }
  const filters = { predicate: (query: Query) => queries.has(query) }
  void queryClient.invalidateQueries({ ...filters, refetchType: 'none' })
  clearTimeout(timer)
  const refetch = () => {
    refetches.delete(queryClient)
    void readAgain(queryClient, filters)
  }
  refetches.set(queryClient, { queries, timer: setTimeout(refetch, REFETCH_DELAY_MS) })
}

/**
 * New activity or a pin moves a conversation to the top of its list: from an unloaded page, or to one that a
 * running refetch has already read.
 */
export async function listLiftedConversation(services: RefreshServices, uid: string, conversationId: string) {
  const { queryClient } = services
  // Search results show another message, and stale copies may have missed events.
  const copy = cachedCopiesOf(queryClient, uid, conversationId).find(
    ({ queryKey }) =>
      parseConversationQueryKey(queryKey)?.kind !== 'search' &&
      !queryClient.getQueryState(queryKey)?.isInvalidated,
  )
  const conversation = copy?.conversation ?? (await readConversation(services, uid, conversationId))
  if (!conversation) return
  if (!copy) queryClient.setQueryData(conversationQueryKeys.detail(uid, conversationId), conversation)
  if (conversation.workspaceId) placeConversation(queryClient, uid, conversation)
  persistConversationRecords(queryClient, uid, conversationId)
}

/**
 * The deleted messages may have been summarised, or shown as the last message, so the conversation is
 * refetched.
 */
export async function refreshAfterMessageDeletion(
  services: RefreshServices,
  uid: string,
  conversationId: string,
) {
  const { queryClient } = services
  if (cachedCopiesOf(queryClient, uid, conversationId).length) {
    const conversation = await readConversation(services, uid, conversationId)
    if (!conversation) return
    const { history, lastMessage } = conversation
    patchConversation(queryClient, uid, conversationId, (row) => ({ ...row, history, lastMessage }))
  }
  persistConversationRecords(queryClient, uid, conversationId)
}

/** Fetches only the conversation instead of all list pages. On failure the lists are marked stale. */
async function readConversation(
  { api, queryClient }: RefreshServices,
  uid: string,
  conversationId: string,
): Promise<Conversation | undefined> {
  const journal = changeJournalOf(queryClient)
  const queryKey = conversationQueryKeys.byUser(uid)
  const reading = journal.beginReading(conversationQueryKeys.detail(uid, conversationId))
  const conversation = await api.getSingleConversation(conversationId).catch(() => undefined)
  const catchUp = journal.endReading(reading)
  if (!conversation) void queryClient.invalidateQueries({ queryKey, refetchType: 'none' })
  const hasUserLeft = queryClient.getQueriesData({ queryKey }).every(([, data]) => !data)
  if (!conversation || hasUserLeft || deletedRecordsOf(queryClient).conversations.has(conversationId))
    return undefined
  return catchUp(conversation)
}
