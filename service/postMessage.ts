import type { ContentPart } from '../api/content'
import type { Message } from '../api/records'
import { audience, type ConversationRow, recordActivity } from './conversations'
import { addMessage } from './messages'
import type { Services, ServiceUser } from './route'

interface Written {
  content: string
  contentParts?: ContentPart[]
  /** The model asked; null for a comment. */
  askFrom: string | null
  trackingId: string
}

/** Stores what a person writes, shows it to everybody and moves the conversation to the top. */
export function postMessage(
  services: Services,
  conversation: ConversationRow,
  { uid }: ServiceUser,
  { trackingId, ...written }: Written,
) {
  const message = addMessage(services.store, {
    role: 'USER',
    conversationId: conversation.id,
    userId: uid,
    ...written,
  })
  tellMessage(services, conversation, message, trackingId)
  recordActivity(services, conversation, message)
  return message
}

export function tellMessage(services: Services, row: ConversationRow, message: Message, trackingId?: string) {
  const payload = { conversationId: row.id, trackingId, message }
  services.realtime.tell(audience(services.store, row), 'conversation:message', payload)
}
