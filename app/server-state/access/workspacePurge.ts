import type { Folder } from '@api/records'
import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { persistenceOf } from '../cache/persistence'
import { PERSISTENCE_DOMAINS } from '../cache/persistenceDomains'
import { removeWhenUnobserved } from '../cache/removeWhenUnobserved'
import { type ConversationData, rowsOf } from '../conversations/conversationCopies'
import { forgetConversationPending } from '../conversations/conversationWriters'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { messageQueryKeys, parseMessageQueryKey } from '../query-keys/messageQueryKeys'

const STORES = ['workspace', 'folder', 'brain', 'conversation', 'message'] as const

/** Removes what memory and, a little later, the browser database hold of a workspace. */
export function purgeWorkspace(queryClient: QueryClient, uid: string, workspaceId: string) {
  const conversationIds = knownConversations(queryClient, uid, workspaceId)
  const folders = queryClient.getQueryData<Folder[]>(folderQueryKeys.list(uid, workspaceId)) ?? []
  const ids = new Set<unknown>([workspaceId, ...conversationIds, ...folders.map(({ id }) => id)])
  const belongs = ({ queryKey, data }: { queryKey: QueryKey; data: unknown }) =>
    queryKey.slice(2).some((part) => ids.has(part)) || namesWorkspace(data, workspaceId)

  for (const id of conversationIds) forgetConversationPending(queryClient, uid, id)
  removeWhenUnobserved(
    queryClient,
    ({ queryKey, state: { data } }) => queryKey.includes(uid) && belongs({ queryKey, data }),
  )
  // An open Brain is hidden once its detail is refused.
  void queryClient.invalidateQueries({
    queryKey: brainQueryKeys.details(uid),
    predicate: ({ state }) => namesWorkspace(state.data, workspaceId),
  })
  const purges = STORES.map((name) =>
    persistenceOf(queryClient)[name].removePersistedQueries({
      queryKey: PERSISTENCE_DOMAINS[name].byUser(uid),
      predicate: belongs,
      invalidationKey: `workspace-remove:${uid}:${workspaceId}`,
    }),
  )
  return { conversationIds, finished: Promise.all(purges) }
}

function knownConversations(queryClient: QueryClient, uid: string, workspaceId: string): string[] {
  const rows = queryClient
    .getQueriesData<ConversationData>({ queryKey: conversationQueryKeys.byUser(uid) })
    .flatMap(([, data]) => (data ? rowsOf(data) : []))
    .filter((row) => row.workspaceId === workspaceId)
    .map(({ id }) => id)
  const histories = queryClient
    .getQueriesData({ queryKey: messageQueryKeys.workspaceHistories(uid, workspaceId) })
    // While the workspace is being switched, a query may ask for another one's conversation, and gets none.
    .flatMap(([queryKey, data]) => (data ? (parseMessageQueryKey(queryKey)?.conversationId ?? []) : []))
  return [...new Set([...rows, ...histories])]
}

/** Conversation and Brain records carry a `workspaceId`. */
function namesWorkspace(data: unknown, workspaceId: string) {
  return (data as { workspaceId?: string } | null | undefined)?.workspaceId === workspaceId
}
