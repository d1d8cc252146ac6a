import type { Message } from '@api/records'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import type { ChatMessage } from '@/server-state/messages/chatMessage'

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
  send: (request: LabRequest) => Promise<unknown>
}

/** A question that isn't in the history yet. */
export interface PendingLabAsk {
  trackingId: string
  localMessageId: string
  /** Null for a first question until its conversation exists. */
  conversationId: string | null
  question: LabQuestion
  setup: LabSetup
  createdAt: string
  failure: NonNullable<ChatMessage['sendFailure']> | null
  /** Id of the newest message when asking. Null: none. Undefined: history not loaded. */
  previousMessageId: string | null | undefined
  /** Finds the conversation of a first question that no event has named. */
  find: () => Promise<string | undefined>
  /** The server-assigned id, once known. */
  messageId?: string
}

export function toRequest({ trackingId, conversationId, question }: PendingLabAsk): LabRequest {
  const { prompt, useWebSearch, attachments } = question
  return {
    trackingId,
    prompt,
    useWebSearch,
    ...(conversationId && { conversationId }),
    ...(attachments.length > 0 && { attachments: attachments.map(({ id }) => id) }),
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

/** Finds the stored question by id, or by text and position if its event was missed. */
export function findStoredCopy(ask: PendingLabAsk, history: readonly Message[]): Message | undefined {
  if (ask.messageId) return history.find(({ id }) => id === ask.messageId)
  if (ask.previousMessageId === undefined || ask.failure?.kind === 'rejected') return undefined
  const previous = history.findIndex(({ id }) => id === ask.previousMessageId)
  if (ask.previousMessageId && previous < 0) return undefined
  return history
    .slice(previous + 1)
    .find(({ role, content }) => role === 'USER' && content.trim() === ask.question.prompt.trim())
}
