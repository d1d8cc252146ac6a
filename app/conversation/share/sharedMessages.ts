import type { ConversationShare } from '@api/records'
import type { ChatMessage } from '@/server-state/messages/chatMessage'

/** A fake user id, so that all questions of a shared conversation are shown as own messages. */
export const SHARED_CONVERSATION_VIEWER_ID = 'shared-conversation-viewer'

export function mapSharedMessages({ messages }: Pick<ConversationShare, 'messages'>): ChatMessage[] {
  return messages.map(({ role, content, contentParts, createdAt, modelName }, index) => {
    const message = {
      id: `shared-message-${index}`,
      conversationId: 'shared-conversation',
      content,
      contentParts,
      createdAt,
      updatedAt: createdAt,
      status: 'COMPLETED' as const,
      tokenCount: null,
      reactions: [],
    }
    return role === 'USER'
      ? { ...message, role, userId: SHARED_CONVERSATION_VIEWER_ID, userName: null, askFrom: modelName }
      : { ...message, role, modelName: modelName ?? '', replyTo: null }
  })
}
