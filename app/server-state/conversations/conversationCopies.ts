import type { Conversation } from '@api/records'
import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import type { ConversationPages } from './conversationPages'

/** Cached data of any conversation query: a detail, list pages or search results. */
export type ConversationData = Conversation | ConversationPages | Conversation[]

export function findConversation(
  data: ConversationData | undefined,
  conversationId: string,
): Conversation | undefined {
  return data && rowsOf(data).find(({ id }) => id === conversationId)
}

/** Returns the same object when nothing changes. */
export function mapConversation<Data extends ConversationData>(
  data: Data,
  conversationId: string,
  change: (conversation: Conversation) => Conversation,
): Data {
  if (Array.isArray(data)) return mapRows(data, conversationId, change) as Data
  if (!('pages' in data)) return (data.id === conversationId ? change(data) : data) as Data
  const pages = data.pages.map((page) => {
    const conversations = mapRows(page.conversations, conversationId, change)
    return conversations === page.conversations ? page : { ...page, conversations }
  })
  return pages.every((page, index) => page === data.pages[index]) ? data : { ...data, pages }
}

/** Lists sort their rows, so the position doesn't matter. */
export function insertConversation(data: ConversationPages, row: Conversation): ConversationPages {
  const [first, ...others] = data.pages
  if (!first || findConversation(data, row.id)) return data
  return { ...data, pages: [{ ...first, conversations: [row, ...first.conversations] }, ...others] }
}

export function removeConversation(data: ConversationPages, conversationId: string): ConversationPages {
  if (!findConversation(data, conversationId)) return data
  const pages = data.pages.map((page) => ({
    ...page,
    conversations: page.conversations.filter(({ id }) => id !== conversationId),
  }))
  return { ...data, pages }
}

/** Whether the query may hold a copy of the conversation. */
export function mayHoldConversation(queryKey: QueryKey, uid: string, conversationId: string): boolean {
  const key = parseConversationQueryKey(queryKey)
  if (key?.uid !== uid || key.kind === 'export') return false
  return key.kind !== 'detail' || key.conversationId === conversationId
}

function mapRows(
  rows: Conversation[],
  conversationId: string,
  change: (conversation: Conversation) => Conversation,
): Conversation[] {
  const index = rows.findIndex(({ id }) => id === conversationId)
  const row = rows[index]
  const changed = row && change(row)
  return changed && changed !== row ? rows.with(index, changed) : rows
}

export function rowsOf(data: ConversationData): Conversation[] {
  if (Array.isArray(data)) return data
  return 'pages' in data ? data.pages.flatMap(({ conversations }) => conversations) : [data]
}

/** The queries that hold the conversation, each with its copy. */
export function cachedCopiesOf(queryClient: QueryClient, uid: string, conversationId: string) {
  const queries = queryClient.getQueryCache().findAll({
    predicate: ({ queryKey }) => mayHoldConversation(queryKey, uid, conversationId),
  })
  return queries.flatMap(({ queryKey, state }) => {
    const conversation = findConversation(state.data as ConversationData | undefined, conversationId)
    return conversation ? [{ queryKey, conversation }] : []
  })
}
