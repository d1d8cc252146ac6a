import type { QueryClient } from '@tanstack/vue-query'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { parseMessageQueryKey } from '../messages/messageQueryKeys'
import type { MessageSendState } from './sendState'

/** Once a history holds a sent message, the copy that stood in for it is let go. */
export function confirmStoredMessages(queryClient: QueryClient, sends: MessageSendState) {
  return queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return
    const conversationId = parseMessageQueryKey(event.query.queryKey)?.conversationId
    const isWaiting = [...sends.acknowledgedMessages.values()].some(
      (record) => record.message && record.conversationId === conversationId,
    )
    if (!conversationId || !isWaiting) return
    const messages = flattenMessagePages(event.query.state.data as MessageHistory)
    sends.confirmStored(conversationId, new Set(messages.map(({ id }) => id)))
  })
}
