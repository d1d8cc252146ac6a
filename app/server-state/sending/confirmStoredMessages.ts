import type { QueryClient } from '@tanstack/vue-query'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { cachedHistories } from '../messages/messageHistoryWriters'
import { parseMessageQueryKey } from '../messages/messageQueryKeys'
import type { MessageSendState } from './sendState'

/** Drops the local copies of sent messages once the history contains them. */
export function confirmStoredMessages(queryClient: QueryClient, sends: MessageSendState) {
  const findArrived = watchUncertainSends(queryClient, sends)
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return
    const conversationId = parseMessageQueryKey(event.query.queryKey)?.conversationId
    if (!conversationId) return
    findArrived()
    const isWaiting = [...sends.acknowledgedMessages.values()].some(
      (record) => record.message && record.conversationId === conversationId,
    )
    if (!isWaiting) return
    const messages = flattenMessagePages(event.query.state.data as MessageHistory)
    sends.confirmStored(conversationId, new Set(messages.map(({ id }) => id)))
  })
}

/**
 * If both the response and the event of a send are lost, the message only shows up in the history, without
 * a tracking id. It is matched by author, text and position.
 */
function watchUncertainSends(queryClient: QueryClient, sends: MessageSendState) {
  /** The last message's id before each send, by local message id. */
  const previousIds = new Map<string, string | undefined>()
  const messagesOf = (conversationId: string) =>
    flattenMessagePages(cachedHistories(queryClient, sends.ownerUid ?? '', conversationId)[0])

  function findArrived() {
    const { ownerUid, acknowledgedMessages, lifecycle } = sends
    for (const { localMessageId, currentTrackingId: trackingId, status, ...operation } of lifecycle.list()) {
      const { conversationId, content } = operation.snapshot
      if (!ownerUid || !conversationId || status !== 'FAILED' || !operation.hasAmbiguousOutcome) continue
      const messages = messagesOf(conversationId)
      const previous = messages.findIndex(({ id }) => id === previousIds.get(localMessageId))
      if (previous < 0) continue
      const arrived = messages
        .slice(previous + 1)
        .find(
          (message) =>
            message.role === 'USER' &&
            message.userId === ownerUid &&
            message.content === content &&
            !acknowledgedMessages.has(message.id),
        )
      if (arrived)
        sends.acknowledge({
          ownerUid,
          trackingId,
          canonicalConversationId: conversationId,
          messages: [arrived],
        })
    }
  }

  sends.lifecycle.subscribe(() => {
    for (const { localMessageId, snapshot } of sends.lifecycle.list()) {
      if (!snapshot.conversationId || previousIds.has(localMessageId)) continue
      previousIds.set(localMessageId, messagesOf(snapshot.conversationId).at(-1)?.id)
    }
    findArrived()
  })
  return findArrived
}
