import type { OmbrixClient } from '@api/client'
import type { QueryClient } from '@tanstack/vue-query'
import { type ConversationData, rowsOf } from '../conversations/conversationCopies'
import { conversationQueryKeys, parseConversationQueryKey } from '../conversations/conversationQueryKeys'
import type { SendOperation } from './sendLifecycle'
import type { MessageSendState } from './sendState'

interface Options {
  api: OmbrixClient
  queryClient: QueryClient
  sends: MessageSendState
}

const PAGE_SIZE = 30

/**
 * If both the response and the events of a new conversation are lost, it only shows up in the conversation
 * list. It is matched by its first message and by being newer than everything listed before.
 */
export function adoptArrivedConversations({ api, queryClient, sends }: Options) {
  /** The newest conversation's creation time before each send, by local message id. */
  const newestBefore = new Map<string, string>()
  const checked = new Set<string>()

  function listed() {
    const queryKey = conversationQueryKeys.lists(sends.ownerUid)
    const lists = queryClient.getQueriesData<ConversationData>({ queryKey }).flatMap(([, data]) => data ?? [])
    return lists.length ? lists.flatMap(rowsOf) : undefined
  }

  async function check({ localMessageId, currentTrackingId, snapshot }: SendOperation) {
    const { ownerUid } = sends
    const newest = newestBefore.get(localMessageId)
    for (const { id, createdAt, workspaceId } of listed() ?? []) {
      const name = `${localMessageId}:${id}`
      if (!ownerUid || newest === undefined || createdAt <= newest || checked.has(name)) continue
      checked.add(name)
      const page = await api.getMessages(workspaceId, id, { limit: PAGE_SIZE }).catch(() => undefined)
      if (!page) checked.delete(name)
      const [first] = page?.messages ?? []
      const isOwn = first?.role === 'USER' && first.userId === ownerUid && first.content === snapshot.content
      if (!isOwn || sends.acknowledgedMessages.has(first.id)) continue
      const arrived = { canonicalConversationId: id, messages: [first] }
      sends.acknowledge({ ownerUid, trackingId: currentTrackingId, ...arrived })
      return
    }
  }

  function findArrived() {
    for (const operation of sends.lifecycle.list()) {
      const { status, hasAmbiguousOutcome, snapshot } = operation
      if (!snapshot.conversationId && status === 'FAILED' && hasAmbiguousOutcome) void check(operation)
    }
  }

  sends.lifecycle.subscribe(() => {
    for (const { localMessageId, snapshot } of sends.lifecycle.list()) {
      const rows = !snapshot.conversationId && !newestBefore.has(localMessageId) && listed()
      if (!rows) continue
      const newest = rows
        .map(({ createdAt }) => createdAt)
        .sort()
        .at(-1)
      newestBefore.set(localMessageId, newest ?? '')
    }
    findArrived()
  })
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return
    const kind = parseConversationQueryKey(event.query.queryKey)?.kind
    if (kind === 'sidebar' || kind === 'folder') findArrived()
  })
}
