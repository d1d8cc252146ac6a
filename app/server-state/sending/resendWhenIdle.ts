import { findCachedConversation } from '../conversations/optimisticConversation'
import { runSendAttempt, type SendServices } from './runSendAttempt'
import { waitsForAnswer } from './sendLifecycle'

/** Sends questions that were refused as busy once their conversation is idle. */
export function resendWhenIdle(services: SendServices) {
  const { queryClient, sends } = services

  function resend() {
    /** One question at a time. */
    const taken = new Set<string>()
    for (const operation of sends.lifecycle.list()) {
      const { conversationId } = operation.snapshot
      const isWaiting = waitsForAnswer(operation)
      if (!sends.ownerUid || !conversationId || taken.has(conversationId)) continue
      if (isWaiting || operation.status === 'PENDING') taken.add(conversationId)
      if (!isWaiting) continue
      const conversation = findCachedConversation(queryClient, sends.ownerUid, conversationId)
      if (conversation?.status !== 'IDLE') continue
      const retried = sends.lifecycle.requestRetry(operation.localMessageId)
      if (retried) void runSendAttempt(services, retried)
    }
  }
  sends.lifecycle.subscribe(resend)
  queryClient.getQueryCache().subscribe(({ type, query }) => {
    if (type === 'updated' && query.queryKey[0] === 'conversation') resend()
  })
}
