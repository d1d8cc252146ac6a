import type { QueryClient } from '@tanstack/vue-query'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { cachedHistories } from '../messages/messageHistoryWriters'
import { parseMessageQueryKey } from '../query-keys/messageQueryKeys'
import { isCopyOf } from './isCopyOf'
import { mayHaveArrived } from './sendLifecycle'
import type { MessageSendState } from './sendState'

/** Drops the local copies of sent messages once the history contains them. */
export function confirmStoredMessages(queryClient: QueryClient, sends: MessageSendState) {
  /** If both the response and the event of a send are lost, the message only shows up in the history. */
  function findArrived() {
    const { ownerUid: uid, acknowledgedMessages, lifecycle } = sends
    for (const operation of lifecycle.list()) {
      const { conversationId } = operation.snapshot
      if (!uid || !conversationId || !mayHaveArrived(operation)) continue
      const sent = { uid, ...operation.snapshot }
      const arrived = flattenMessagePages(cachedHistories(queryClient, uid, conversationId)[0]).find(
        (message) => isCopyOf(sent, message) && !acknowledgedMessages.has(message.id),
      )
      if (!arrived) continue
      const trackingId = operation.currentTrackingId
      const messages = [arrived]
      sends.acknowledge({ ownerUid: uid, trackingId, canonicalConversationId: conversationId, messages })
    }
  }

  // Not at once, since the message that has confirmed a send is only known after the lifecycle's change.
  sends.lifecycle.subscribe(() => queueMicrotask(findArrived))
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
