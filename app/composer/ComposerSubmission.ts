import type { JSONContent } from '@tiptap/core'

export interface ComposerMention {
  id: string
  label: string
  company: string
}

export interface SubmittedAttachment {
  id: string
  name: string
  mediaType: string
  sizeBytes: number | null
  url?: string
}

/** Emitted by the composer. Immutable. */
export interface ComposerSubmission {
  text: string
  mentions: readonly ComposerMention[]
  attachmentIds: readonly string[]
  attachments: readonly SubmittedAttachment[]
  /** Asks a model; else a comment to the other members. */
  asking: boolean
  webSearch: boolean
  brainId: string | null
  reasoningEffort: string | null
  json: JSONContent
}
