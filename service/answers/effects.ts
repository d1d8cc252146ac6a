import { randomUUID } from 'node:crypto'
import type { ConversationHistory, Reaction, UserMessage } from '../../api/records'
import { audience, type ConversationRow } from '../conversations'
import { findMessage } from '../messages'
import type { Services } from '../route'

export function react(
  { store, realtime }: Services,
  conversation: ConversationRow,
  messageId: string,
  emoji: string,
  modelName: string,
) {
  const row = findMessage(store, messageId)
  if (!row) return
  const reaction: Reaction = {
    emoji,
    reactorType: 'MODEL',
    reactorId: modelName,
    reactorName: modelName,
    reactedAt: new Date().toISOString(),
  }
  const reactions = JSON.stringify([...JSON.parse(row.reactions), reaction])
  store.run('UPDATE messages SET reactions = ? WHERE id = ?', reactions, messageId)
  const payload = { conversationId: conversation.id, messageId, reaction }
  realtime.tell(audience(store, conversation), 'conversation:message_reaction_added', payload)
}

/** Replaces all messages before this question by a summary. */
export async function compactHistory(
  { store, realtime }: Services,
  conversation: ConversationRow,
  question: UserMessage,
  summary: string,
  work: () => Promise<void>,
): Promise<boolean> {
  const last = store.one<{ id: string; createdAt: string }>(
    `SELECT id, createdAt FROM messages WHERE conversationId = ?
     AND position < (SELECT position FROM messages WHERE id = ?) ORDER BY position DESC`,
    conversation.id,
    question.id,
  )
  if (!last) return false
  const asker = [question.userId]
  const conversationId = conversation.id
  const finish = (result: { outcome: string; history?: ConversationHistory }) =>
    realtime.tellConversation(conversationId, asker, 'conversation:compaction_finished', {
      conversationId,
      ...result,
    })
  realtime.tellConversation(conversationId, asker, 'conversation:compaction_started', { conversationId })
  try {
    await work()
  } catch (error) {
    finish({ outcome: 'failed' })
    throw error
  }
  const history: ConversationHistory = {
    id: randomUUID(),
    summary,
    until: last.createdAt,
    untilMessageId: last.id,
  }
  store.update('conversations', conversationId, { history: JSON.stringify(history) })
  finish({ outcome: 'completed', history })
  return true
}
