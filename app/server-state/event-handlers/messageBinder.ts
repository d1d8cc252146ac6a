import type { QueryClient } from '@tanstack/vue-query'
import type { Ref } from 'vue'
import { applyConversationActivity } from '../conversations/conversationWriters'
import { reconcileTurnReplacement } from '../message-mutations/turnReplacement'
import {
  addReactionToHistory,
  mergeMessagesInCache,
  persistConversationMessages,
} from '../messages/messageHistoryWriters'
import { createIdentityGate, type EventSource } from '../realtime/identityGate'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { summaryOf } from '../sending/sendResult'
import type { MessageSendState } from '../sending/sendState'

export interface MessageBinderOptions {
  source: EventSource
  settledUid: Readonly<Ref<string | null>>
  queryClient: QueryClient
  messageSends: MessageSendState
}

/** Writes message events into the cache and acknowledges the user's own sends. */
export function bindMessageEvents(options: MessageBinderOptions) {
  const { source, settledUid, queryClient, messageSends } = options
  const gate = createIdentityGate({
    source,
    settledUid,
    fallbackUid: () => messageSends.ownerUid,
    owns: (uid) => messageSends.ownerUid === uid,
  })

  gate.on('conversation:message', ({ conversationId, trackingId, message }, uid) => {
    if (deletedRecordsOf(queryClient).messages.has(message.id)) return
    const acknowledged = messageSends.acknowledge({
      ownerUid: uid,
      trackingId,
      canonicalConversationId: conversationId,
      messages: [message],
    })
    // The conversation's status covers this answer now.
    if (trackingId && message.role === 'ASSISTANT') messageSends.replacementsUnderWay.delete(trackingId)
    const event = { kind: 'message' as const, trackingId, conversationId, message }
    const turn = reconcileTurnReplacement(queryClient, uid, event)
    if (turn?.replacedMessageId) messageSends.replaceMessageIdentity(message, turn.replacedMessageId)
    if (!turn) {
      const seedWorkspaceId = acknowledged?.seedWorkspaceId
      mergeMessagesInCache(queryClient, uid, { conversationId, messages: [message], seedWorkspaceId })
    }
    persistConversationMessages(queryClient, uid, conversationId)
    if (message.role === 'ASSISTANT' && !message.content.trim()) return
    const activity = { conversationId, lastMessage: summaryOf(message) }
    applyConversationActivity(queryClient, uid, activity)
  })

  return gate
}

export function bindReactionEvents(options: Omit<MessageBinderOptions, 'messageSends'>) {
  const { source, settledUid, queryClient } = options
  const gate = createIdentityGate({ source, settledUid })
  gate.on('conversation:message_reaction_added', (event, uid) => {
    addReactionToHistory(queryClient, uid, event)
    persistConversationMessages(queryClient, uid, event.conversationId)
  })
  return gate
}
