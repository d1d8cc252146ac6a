import type { ContentPart } from '@api/content'
import type { Message } from '@api/records'
import { isSameConversation } from '../conversations/conversationIds'
import type { ChatMessage } from '../messages/chatMessage'
import { unstoredQuestion } from '../messages/unstoredQuestion'
import { type SendOperation, waitsForAnswer } from './sendLifecycle'
import type { UploadedAttachment } from './sendSnapshot'
import type { AcknowledgedMessages } from './sendState'

interface TranscriptSources {
  serverMessages: readonly Message[]
  operations: readonly SendOperation[]
  acknowledged: AcknowledgedMessages
  conversationId: string | null
  viewerUid: string
}

/** Merges the stored history, acknowledged messages that it lacks, and messages being sent. */
export function assembleTranscriptMessages({
  serverMessages,
  operations,
  acknowledged,
  conversationId,
  viewerUid,
}: TranscriptSources): ChatMessage[] {
  const records = [...acknowledged.values()].filter((record) => record.conversationId === conversationId)
  const keys = new Map(records.map(({ id, localMessageId }) => [id, localMessageId]))
  const messages: ChatMessage[] = keys.size
    ? serverMessages.map((message) => withRowKey(message, keys.get(message.id)))
    : [...serverMessages]
  if (!conversationId) return messages
  const own = records.filter(({ message }) => message)
  if (own.length) {
    const stored = new Set(serverMessages.map(({ id }) => id))
    for (const { id, message, localMessageId } of own) {
      if (message && !stored.has(id)) messages.push(withRowKey(message, localMessageId))
    }
  }
  const provisional = operations
    .filter(
      (operation) =>
        isSameConversation(operation.conversationId, conversationId) && operation.status !== 'ACKNOWLEDGED',
    )
    .map((operation) => buildProvisionalMessage(operation, viewerUid))
  if (provisional.length) messages.splice(insertionPoint(messages), 0, ...provisional)
  return messages
}

/** Before trailing answers without a question in the list, since they may answer the message being sent. */
function insertionPoint(messages: readonly ChatMessage[]): number {
  let index = messages.length
  while (index > 0) {
    const last = messages[index - 1]!
    if (last.role === 'USER' || messages.some(({ id }) => id === last.replyTo)) break
    index--
  }
  return index
}

const keyed = new WeakMap<Message, ChatMessage>()

/** Returns the same object each time, so that unchanged rows don't render again. */
function withRowKey(message: Message, localMessageId: string | null | undefined): ChatMessage {
  if (!localMessageId) return message
  let copy = keyed.get(message)
  if (copy?.localMessageId !== localMessageId) {
    copy = { ...message, localMessageId }
    keyed.set(message, copy)
  }
  return copy
}

const provisionalMessages = new WeakMap<SendOperation, ChatMessage>()

export function buildProvisionalMessage(operation: SendOperation, viewerUid: string): ChatMessage {
  let message = provisionalMessages.get(operation)
  if (!message) {
    const { localMessageId, conversationId, status, failure, snapshot } = operation
    const question = unstoredQuestion({
      id: localMessageId,
      conversationId,
      status: status === 'FAILED' && !waitsForAnswer(operation) ? 'FAILED' : 'PENDING',
      content: snapshot.content,
      contentParts: snapshot.attachments.map(attachmentPart),
      createdAt: snapshot.createdAt,
      userId: viewerUid,
      askFrom: snapshot.askFrom,
    })
    const sendFailure = failure && { ...failure, message: failure.message ?? '' }
    message = { ...question, localMessageId, sendFailure }
    provisionalMessages.set(operation, message)
  }
  return message
}

function attachmentPart({ url, mediaType, name }: UploadedAttachment): ContentPart {
  return mediaType.startsWith('image/')
    ? { type: 'image', image: url, mediaType, filename: name }
    : { type: 'file', data: url, mediaType, filename: name }
}
