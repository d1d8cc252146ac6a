import type { AssistantMessage, Message, MessageStatus, UserMessage } from '@api/records'
import { mergeContentParts } from './mergeContentParts'

/** Higher wins when two copies are merged. */
export const MESSAGE_STATUS_RANK: Record<MessageStatus, number> = {
  PENDING: 1,
  FAILED: 2,
  CANCELLED: 3,
  COMPLETED: 4,
}

/** Commutative and idempotent. */
export function mergeMessageCopies(existing: Message | undefined, incoming: Message): Message {
  if (!existing || existing.role !== incoming.role) return incoming
  const advances = rank(incoming) > rank(existing)
  const falls = rank(incoming) < rank(existing)
  const shared = {
    content: incoming.content.length > existing.content.length ? incoming.content : existing.content,
    // Stored parts replace each other as a whole, so the copy with the later status must be merged last.
    contentParts:
      (falls
        ? mergeContentParts(incoming.contentParts, existing.contentParts)
        : mergeContentParts(existing.contentParts, incoming.contentParts)) ?? [],
    status: advances ? incoming.status : existing.status,
    tokenCount: incoming.tokenCount ?? existing.tokenCount,
    // They are only ever added, and a late response has none yet.
    reactions:
      (incoming.reactions?.length ?? 0) < (existing.reactions?.length ?? 0)
        ? existing.reactions
        : incoming.reactions,
  }
  if (existing.role === 'ASSISTANT') {
    const answer = incoming as AssistantMessage
    const buffer = mergeContentParts(existing.activeStreamBuffer, answer.activeStreamBuffer)
    return {
      ...existing,
      ...answer,
      ...shared,
      modelName: answer.modelName || existing.modelName,
      replyTo: answer.replyTo ?? existing.replyTo,
      ...(buffer && { activeStreamBuffer: buffer }),
    }
  }
  const question = incoming as UserMessage
  return {
    ...existing,
    ...question,
    ...shared,
    userName: question.userName ?? existing.userName,
    askFrom: question.askFrom ?? existing.askFrom,
  }
}

function rank(message: Message): number {
  return MESSAGE_STATUS_RANK[message.status] ?? 0
}
