import { attachmentStemFromUrl, attachmentsFromParts } from '@/content/attachments/partAttachments'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { MESSAGE_CHARACTER_LIMIT } from '../sending/sendValidation'

/** A conversation's messages and the current user. */
interface Turns {
  messages: readonly ChatMessage[]
  uid: string
}

interface EditedAttachment {
  id: string
  name: string
  mediaType: string
  sizeBytes: null
  url: string
  status: 'ready'
}

/** Data for editing a question. */
export interface EditTarget {
  content: string
  /** The model that answered last, else the one that was asked. */
  askFrom: string
  attachments: EditedAttachment[]
}

/** Data for regenerating an answer. */
export interface RegenerateTarget {
  userMessageId: string
  content: string
  attachmentIds: string[]
  requiresAttachments: boolean
}

export function editTargetOf(messageId: string, { messages, uid }: Turns): EditTarget | null {
  const question = messages.find(({ id }) => id === messageId)
  if (question?.role !== 'USER' || question.status !== 'COMPLETED' || question.userId !== uid) return null
  const { content, contentParts, askFrom } = question
  if (!content || !askFrom) return null

  const answer = messages.findLast(
    (message) => message.role === 'ASSISTANT' && message.replyTo === messageId && message.modelName?.trim(),
  )
  return {
    content,
    askFrom: answer?.role === 'ASSISTANT' ? answer.modelName : askFrom,
    attachments: attachmentsFromParts(contentParts).flatMap((part) => {
      const id = attachmentStemFromUrl(part)
      if (!id) return []
      const { url, filename, mediaType } = part
      return { id, name: filename ?? id, mediaType: mediaType ?? '', sizeBytes: null, url, status: 'ready' }
    }),
  }
}

export function regenerateTargetOf(answerId: string, { messages, uid }: Turns): RegenerateTarget | null {
  const index = messages.findIndex(({ id }) => id === answerId)
  const answer = messages[index]
  if (answer?.role !== 'ASSISTANT') return null
  const question = messages
    .slice(0, index)
    .findLast((message) =>
      answer.replyTo ? message.id === answer.replyTo : message.role === 'USER' && message.askFrom,
    )
  if (question?.role !== 'USER' || question.userId !== uid) return null
  const content = question.content.trim()
  if (!content || content.length > MESSAGE_CHARACTER_LIMIT) return null

  const attachments = attachmentsFromParts(question.contentParts)
  return {
    userMessageId: question.id,
    content,
    attachmentIds: attachments.flatMap((part) => attachmentStemFromUrl(part) ?? []),
    requiresAttachments: attachments.length > 0,
  }
}

/** Later messages that are deleted when a question is asked again, besides its own answers. */
export function laterMessages(questionId: string, messages: readonly ChatMessage[]): ChatMessage[] {
  const index = messages.findIndex(({ id }) => id === questionId)
  if (index < 0) return []
  /** The question that an answer without `replyTo` belongs to. */
  let asked = questionId
  return messages.slice(index + 1).filter((message) => {
    const isQuestion = message.role === 'USER' && !message.sendFailure
    if (isQuestion && message.askFrom) asked = message.id
    return isQuestion || (message.role === 'ASSISTANT' && (message.replyTo ?? asked) !== questionId)
  })
}

/** A message that only the members read. */
export function isOwnComment(messageId: string, { messages, uid }: Turns): boolean {
  const message = messages.find(({ id }) => id === messageId)
  return (
    message?.role === 'USER' &&
    !message.askFrom &&
    message.status === 'COMPLETED' &&
    uid !== '' &&
    message.userId === uid
  )
}
