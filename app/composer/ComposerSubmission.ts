import type { JSONContent } from '@tiptap/core'
import type { UploadedAttachment } from '@/server-state/sending/sendSnapshot'

export interface ComposerMention {
  id: string
  label: string
  company: string
}

/** Emitted by the composer. Immutable. */
export interface ComposerSubmission {
  text: string
  mentions: readonly ComposerMention[]
  attachmentIds: readonly string[]
  attachments: readonly UploadedAttachment[]
  /** Asks a model; else a comment to the other members. */
  asking: boolean
  webSearch: boolean
  brainId: string | null
  reasoningEffort: string | null
  json: JSONContent
}
