import type { Message } from '@api/records'

export interface StreamError {
  message: string
  httpStatus: number
}

/** A stretch of reasoning, and how many other segments of the answer stand before it. */
export interface ReasoningOverlayEntry {
  key: string
  text: string
  beforeNonReasoningIndex: number
}

interface Presentation {
  /** The id under which the row was first shown: it keeps its key when the service names the message. */
  localMessageId?: string | null
  /** On a question that could not be sent. */
  sendFailure?: { kind: 'rejected' | 'unknown'; code: string; message: string } | null
  /** On an answer that broke off. */
  streamError?: StreamError | null
  isStreaming?: boolean
  reasoningOverlay?: readonly ReasoningOverlayEntry[]
  /** Changes whenever what must be drawn for the answer does. */
  streamRevision?: string
}

/** A message as the transcript shows it: stored, being sent, or being written. */
export type ChatMessage = Message & Presentation
