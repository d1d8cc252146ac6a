import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import { partialMatchKey, type Query, type QueryClient } from '@tanstack/vue-query'
import { markStale } from '../cache/cacheWriters'
import { changeJournalOf } from '../cache/changeJournal'
import { deletedRecordsOf } from '../cache/deletedRecords'
import { isLabConversationList } from '../laboratory/laboratoryQueryKeys'
import { cachedCopiesOf } from './conversationCopies'
import { type ConversationPages, hasUnloadedPages } from './conversationPages'
import { conversationQueryKeys } from './conversationQueryKeys'
import {
  insertCreatedConversation,
  patchConversation,
  persistConversationRecords,
} from './conversationWriters'

interface RefreshServices {
  api: OmbrixClient
  queryClient: QueryClient
}

/** A deleted folder takes many conversations along, one event each. */
const REFETCH_DELAY_MS = 200

const refetchTimers = new WeakMap<QueryClient, ReturnType<typeof setTimeout>>()

/** A row has left its place, so unloaded rows have moved into loaded pages. Complete lists miss nothing. */
export function refetchShiftedLists(queryClient: QueryClient, uid: string) {
  const lists = conversationQueryKeys.lists(uid)
  const filters = {
    predicate: ({ queryKey, state }: Query) =>
      (partialMatchKey(queryKey, lists) || isLabConversationList(queryKey, uid)) &&
      hasUnloadedPages(state.data as ConversationPages | undefined),
  }
  void queryClient.invalidateQueries({ ...filters, refetchType: 'none' })
  clearTimeout(refetchTimers.get(queryClient))
  refetchTimers.set(
    queryClient,
    setTimeout(() => void queryClient.invalidateQueries(filters), REFETCH_DELAY_MS),
  )
}

/** New activity or a pin lifts a conversation to the top, also from a page that isn't loaded. */
export async function listLiftedConversation(services: RefreshServices, uid: string, conversationId: string) {
  const { queryClient } = services
  const lists = conversationQueryKeys.lists(uid)
  const copies = cachedCopiesOf(queryClient, uid, conversationId)
  if (copies.some(({ queryKey }) => partialMatchKey(queryKey, lists))) return
  const cached = queryClient.getQueriesData<ConversationPages>({ queryKey: lists })
  if (!cached.some(([, data]) => hasUnloadedPages(data))) return
  const conversation = copies[0]?.conversation ?? (await readConversation(services, uid, conversationId))
  if (!conversation?.workspaceId) return
  insertCreatedConversation(queryClient, uid, conversation)
  persistConversationRecords(queryClient, uid, conversationId)
}

/** The deleted messages may have been part of the compaction, or the last one of a row: the service knows. */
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

/** One request instead of every page of every list. If it fails, they are read when they are next shown. */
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
  if (!conversation) markStale(queryClient, queryKey)
  const hasUserLeft = queryClient.getQueriesData({ queryKey }).every(([, data]) => !data)
  if (!conversation || hasUserLeft || deletedRecordsOf(queryClient).has(conversationId)) return undefined
  return catchUp(conversation)
}
