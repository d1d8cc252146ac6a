import { previewOf } from '@api/messagePreview'
import type { ConversationLastMessage, Message, SendResult } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { cachedCopiesOf } from '../conversations/conversationCopies'
import { isCanonicalConversationId } from '../conversations/conversationIds'
import {
  applyConversationActivity,
  applyConversationStatus,
  insertCreatedConversation,
  isStatusKnown,
} from '../conversations/conversationWriters'
import { mergeIncomingMessages } from '../messages/messageHistoryWriters'
import { deletedRecordsOf } from '../removal/deletedRecords'

interface SendRequest {
  trackingId: string
  conversationId: string | null
}

/** Throws if the response is inconsistent or belongs to another request. */
export function checkSendResult(result: SendResult | undefined, request: SendRequest): SendResult {
  const { conversation, userMessage, assistantMessage } = result ?? {}
  const belongs =
    result?.trackingId === request.trackingId &&
    isCanonicalConversationId(conversation?.id) &&
    (request.conversationId ?? conversation.id) === conversation.id &&
    Boolean(userMessage?.id) &&
    userMessage?.conversationId === conversation.id &&
    (!assistantMessage ||
      (Boolean(assistantMessage.id) &&
        assistantMessage.conversationId === conversation.id &&
        (assistantMessage.replyTo ?? userMessage.id) === userMessage.id))
  if (!result || !belongs) throw new Error('The answer does not belong to the message that was sent.')
  return result
}

export function summaryOf(message: Message): ConversationLastMessage {
  const { content, role, updatedAt } = message
  return { userId: role === 'USER' ? message.userId : null, content: previewOf(content), role, updatedAt }
}

interface AppliedResult {
  result: SendResult
  isNewConversation: boolean
  workspaceId: string
  /** True for a replaced question, which is already in the history. */
  isQuestionShown?: boolean
}

/** Writes the response of a send into the cache. Events may already have done so. */
export function applySendResult(
  queryClient: QueryClient,
  uid: string,
  { result, isNewConversation, workspaceId, isQuestionShown = false }: AppliedResult,
) {
  const { conversation, userMessage, assistantMessage } = result
  const { id: conversationId, status } = conversation
  const deleted = deletedRecordsOf(queryClient)
  if (deleted.conversations.has(conversationId) || deleted.messages.has(userMessage.id)) return
  const lastMessage = summaryOf(userMessage)
  // Events may have moved or renamed the conversation since the response was made.
  const [known] = cachedCopiesOf(queryClient, uid, conversationId)
  insertCreatedConversation(queryClient, uid, {
    ...conversation,
    lastMessage,
    ...known?.conversation,
    fallbackWorkspaceId: workspaceId,
  })
  applyConversationActivity(queryClient, uid, { conversationId, lastMessage })
  // A late response must not mark a conversation as busy after its answer has finished. Comments have no
  // answer.
  if (assistantMessage && !isStatusKnown(uid, conversationId, userMessage.id)) {
    const event = { conversationId, status, parentMessageId: userMessage.id }
    applyConversationStatus(queryClient, uid, event)
  }
  const messages = [
    ...(isQuestionShown ? [] : [userMessage]),
    ...(assistantMessage ? [assistantMessage] : []),
  ]
  const seedWorkspaceId = isNewConversation ? conversation.workspaceId || workspaceId : undefined
  mergeIncomingMessages(queryClient, uid, { conversationId, messages, seedWorkspaceId })
}
