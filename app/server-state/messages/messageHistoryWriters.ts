import type { Message, Reaction, Workspace } from '@api/records'
import type { Query, QueryClient, QueryKey } from '@tanstack/vue-query'
import { changeJournalOf } from '../cache/changeJournal'
import { persistenceOf, persistQueries } from '../cache/persistence'
import { persistWhenIdle } from '../cache/persistWhenIdle'
import { findFirstReads } from '../cache/readAgain'
import {
  COUNCIL_HISTORY_SCOPE,
  messageQueryKeys,
  parseMessageQueryKey,
  RESEARCH_HISTORY_SCOPE,
} from '../query-keys/messageQueryKeys'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import {
  type MessageHistory,
  mapMessages,
  mergeMessagesIntoHistory,
  newHistory,
  removeMessages,
} from './historyPages'
import { reactionKey } from './reactions'

interface IncomingMessages {
  conversationId: string
  messages: readonly Message[]
  /** Set if this message created the conversation, whose history must then be created too. */
  seedWorkspaceId?: string
}

interface MessageIds {
  conversationId: string
  messageIds: ReadonlySet<string>
}

export type HistoryChange = (history: MessageHistory) => MessageHistory

/** A change of every cached history of the conversation, whatever its scope. */
export function historyChange(uid: string, conversationId: string, apply: HistoryChange) {
  return { uid, conversationId, apply, concerns: isHistoryOf(uid, conversationId) }
}

export function mergeIncomingMessages(queryClient: QueryClient, uid: string, incoming: IncomingMessages) {
  mergeMessagesInCache(queryClient, uid, incoming)
  persistConversationMessages(queryClient, uid, incoming.conversationId)
}

export function mergeMessagesInCache(
  queryClient: QueryClient,
  uid: string,
  { conversationId, messages, seedWorkspaceId }: IncomingMessages,
) {
  const merge: HistoryChange = (history) => mergeMessagesIntoHistory(history, messages)
  changeJournalOf(queryClient).write(historyChange(uid, conversationId, merge))
  if (!seedWorkspaceId) return
  queryClient.setQueryData<MessageHistory>(
    messageQueryKeys.history(uid, seedWorkspaceId, conversationId),
    (history) => history ?? newHistory(messages),
  )
}

export function addReactionToHistory(
  queryClient: QueryClient,
  uid: string,
  { conversationId, messageId, reaction }: { conversationId: string; messageId: string; reaction: Reaction },
) {
  const addTo = (message: Message): Message => {
    const reactions = message.reactions ?? []
    const isKnown = reactions.some((known) => reactionKey(known) === reactionKey(reaction))
    return message.id === messageId && !isKnown
      ? { ...message, reactions: [...reactions, reaction] }
      : message
  }
  changeJournalOf(queryClient).write(
    historyChange(uid, conversationId, (history) => mapMessages(history, addTo)),
  )
}

/** Call once the server has confirmed the deletion. */
export function removeMessagesAndPersist(
  queryClient: QueryClient,
  uid: string,
  { conversationId, messageIds }: MessageIds,
) {
  const remove: HistoryChange = (history) => removeMessages(history, messageIds).history
  changeJournalOf(queryClient).write(historyChange(uid, conversationId, remove))
  persistConversationMessages(queryClient, uid, conversationId)
}

export function cachedHistories(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
): MessageHistory[] {
  return historiesOf(queryClient, uid, conversationId).flatMap(({ state }) =>
    state.data ? [state.data as MessageHistory] : [],
  )
}

/** Refetches the newest messages. Returns true if a cached history is now up to date. */
export async function refetchConversationHistory(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
): Promise<boolean> {
  const isHistory = isHistoryOf(uid, conversationId)
  // One that no page has opened yet can't fetch itself, and is read when a page opens it.
  const isUnopened = ({ queryKey, options }: Query) => isHistory(queryKey) && !options.queryFn
  await queryClient.invalidateQueries({ predicate: isUnopened, refetchType: 'none' })
  const filters = { predicate: ({ queryKey, options }: Query) => isHistory(queryKey) && !!options.queryFn }
  const firstReads = findFirstReads(queryClient, filters)
  await queryClient.refetchQueries(filters)
  if (firstReads.length) await queryClient.refetchQueries(filters, { cancelRefetch: false })
  const histories = queryClient.getQueryCache().findAll(filters)
  return histories.some(({ state }) => state.status === 'success' && !state.isInvalidated)
}

/** Persists the cached histories, or removes the persisted ones if none is cached. */
export function persistConversationMessages(queryClient: QueryClient, uid: string, conversationId: string) {
  persistWhenIdle(`messages:${uid}:${conversationId}`, () => {
    const cached = historiesOf(queryClient, uid, conversationId).filter(
      ({ state }) => state.data !== undefined,
    )
    if (!cached.length) return dropStoredHistories(queryClient, uid, conversationId)
    return Promise.all(cached.map(({ queryKey }) => persistQueries(queryClient, { queryKey, exact: true })))
  })
}

/** Removes them by key. Scanning the whole database for every incoming message would be too slow. */
function dropStoredHistories(queryClient: QueryClient, uid: string, conversationId: string) {
  const workspaces = queryClient.getQueryData<Workspace[]>(workspaceQueryKeys.list(uid)) ?? []
  const scopes = [...workspaces.map(({ id }) => id), COUNCIL_HISTORY_SCOPE, RESEARCH_HISTORY_SCOPE]
  return Promise.all(
    scopes.map((scope) =>
      persistenceOf(queryClient).message.removeQuery(messageQueryKeys.history(uid, scope, conversationId)),
    ),
  )
}

function historiesOf(queryClient: QueryClient, uid: string, conversationId: string) {
  const concerns = isHistoryOf(uid, conversationId)
  return queryClient.getQueryCache().findAll({ predicate: ({ queryKey }) => concerns(queryKey) })
}

function isHistoryOf(uid: string, conversationId: string) {
  return (queryKey: QueryKey) => {
    const key = parseMessageQueryKey(queryKey)
    return key?.uid === uid && key.conversationId === conversationId
  }
}
