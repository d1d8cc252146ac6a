import type { AssistantMessage, Message, MessageStatus, UserMessage } from '@api/records'
import { mergeContentParts } from './mergeContentParts'

/** Higher wins when two copies are merged. */
export const MESSAGE_STATUS_RANK: Record<MessageStatus, number> = {
  PENDING: 1,
  FAILED: 2,
  CANCELLED: 3,
  COMPLETED: 4,
}

/**
 * Where two copies differ, the one that the server changed last is right. If both have the same time, it is the
 * known one, since an event may have changed a field that a late response holds as it was.
 */
export function mergeMessageCopies(existing: Message | undefined, incoming: Message): Message {
  if (!existing || existing.role !== incoming.role) return incoming
  const copies = incoming.updatedAt > existing.updatedAt ? [existing, incoming] : [incoming, existing]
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
  }
  if (existing.role === 'ASSISTANT') {
    const [older, newer] = copies as [AssistantMessage, AssistantMessage]
    const buffer = mergeContentParts(older.activeStreamBuffer, newer.activeStreamBuffer)
    return {
      ...older,
      ...newer,
      ...shared,
      modelName: newer.modelName || older.modelName,
      replyTo: newer.replyTo ?? older.replyTo,
      ...(buffer && { activeStreamBuffer: buffer }),
    }
  }
  const [older, newer] = copies as [UserMessage, UserMessage]
  return {
    ...older,
    ...newer,
    ...shared,
    userName: newer.userName ?? older.userName,
    askFrom: newer.askFrom ?? older.askFrom,
  }
}

function rank(message: Message): number {
  return MESSAGE_STATUS_RANK[message.status] ?? 0
}
