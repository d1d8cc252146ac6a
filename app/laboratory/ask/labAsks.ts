import type { Message } from '@api/records'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { isCopyOf, type SentMessage } from '@/server-state/sending/isCopyOf'

export interface LabQuestion {
  prompt: string
  useWebSearch: boolean
  attachments: ComposerSubmission['attachments']
}

/** The fields that both labs' requests share. */
export interface LabRequest {
  trackingId: string
  prompt: string
  useWebSearch: boolean
  conversationId?: string
  attachments?: string[]
}

/** The chosen preset or models, ready to be asked. */
export interface LabSetup {
  askFrom: string
  /** The other fields of the request. */
  choice: object
}

/** A question that isn't in the history yet. */
export interface PendingLabAsk {
  trackingId: string
  localMessageId: string
  /** Null for a first question until its conversation exists. */
  conversationId: string | null
  /** The view in which a first question was asked. Null if the page has been left or reloaded since. */
  viewKey: string | null
  question: LabQuestion
  setup: LabSetup
  createdAt: string
  /** See `SendSnapshot`. */
  after: string | null
  failure: NonNullable<ChatMessage['sendFailure']> | null
  /** The server-assigned id, once known. */
  messageId?: string
}

export function toRequest({ trackingId, conversationId, question, setup }: PendingLabAsk): LabRequest {
  const { prompt, useWebSearch, attachments } = question
  return {
    trackingId,
    prompt,
    useWebSearch,
    ...(conversationId && { conversationId }),
    ...(attachments.length > 0 && { attachments: attachments.map(({ id }) => id) }),
    ...setup.choice,
  }
}

export function toPendingRow(ask: PendingLabAsk, userId: string): ChatMessage {
  const { localMessageId, conversationId, question, setup, createdAt, failure } = ask
  return {
    id: localMessageId,
    localMessageId,
    conversationId: conversationId ?? '',
    role: 'USER',
    status: failure ? 'FAILED' : 'PENDING',
    content: question.prompt,
    contentParts: [],
    tokenCount: null,
    reactions: [],
    createdAt,
    updatedAt: createdAt,
    userId,
    userName: null,
    askFrom: setup.askFrom,
    sendFailure: failure,
  }
}

export const toSentMessage = ({ question, after }: PendingLabAsk, uid: string): SentMessage => ({
  uid,
  content: question.prompt,
  attachments: question.attachments,
  after,
})

/** Finds the stored question by id, or by its text if its event was missed. */
export function findStoredCopy(ask: PendingLabAsk, uid: string, history: readonly Message[]) {
  if (ask.messageId) return history.find(({ id }) => id === ask.messageId)
  if (ask.failure?.kind === 'rejected') return undefined
  return history.find((message) => isCopyOf(toSentMessage(ask, uid), message))
}
