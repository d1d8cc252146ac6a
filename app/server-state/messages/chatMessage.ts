import type { Message } from '@api/records'

export interface StreamError {
  message: string
  httpStatus: number
}

/** A reasoning segment and the number of other segments before it. */
export interface ReasoningOverlayEntry {
  key: string
  text: string
  beforeNonReasoningIndex: number
}

export interface Presentation {
  /** The first id of the row, kept as its key after the server assigns another one. */
  localMessageId?: string | null
  sendFailure?: { kind: 'rejected' | 'unknown'; code: string; message: string } | null
  streamError?: StreamError | null
  isStreaming?: boolean
  reasoningOverlay?: readonly ReasoningOverlayEntry[]
  /** Changes whenever the answer must render again. */
  streamRevision?: string
}

/** A message as the transcript shows it: stored, being sent, or being written. */
export type ChatMessage = Message & Presentation
