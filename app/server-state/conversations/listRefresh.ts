import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import type { Query, QueryClient } from '@tanstack/vue-query'
import { changeJournalOf } from '../cache/changeJournal'
import { readAgain } from '../cache/readAgain'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { cachedCopiesOf, findConversation } from './conversationCopies'
import { type ConversationPages, hasUnloadedPages } from './conversationPages'
import {
  insertCreatedConversation,
  patchConversation,
  persistConversationRecords,
} from './conversationWriters'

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

/** New activity or a pin moves a conversation to the top of its list, even from an unloaded page. */
export async function listLiftedConversation(services: RefreshServices, uid: string, conversationId: string) {
  const { queryClient } = services
  const lists = queryClient.getQueryCache().findAll({ queryKey: conversationQueryKeys.lists(uid) })
  const dataOf = ({ state }: Query) => state.data as ConversationPages | undefined
  // While a list is read again, the row may move to a page that has been read already.
  const isListed = lists.some(
    (list) =>
      list.state.fetchStatus === 'idle' &&
      !list.state.isInvalidated &&
      findConversation(dataOf(list), conversationId),
  )
  if (isListed || !lists.some((list) => (dataOf(list)?.pages[0]?.totalPages ?? 0) > 1)) return
  // A cached copy may come from a search, or be older than a lost connection.
  const conversation = await readConversation(services, uid, conversationId)
  if (!conversation?.workspaceId) return
  queryClient.setQueryData(conversationQueryKeys.detail(uid, conversationId), conversation)
  insertCreatedConversation(queryClient, uid, conversation)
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
