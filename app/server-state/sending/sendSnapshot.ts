import { expect, id, record, text } from '@api/checks'

/** A message as it was when the user sent it. A retry sends exactly this again. */
export interface SendSnapshot {
  kind: 'message' | 'asking-ai'
  workspaceId: string
  folderId: string | null
  /** Null for a new conversation. */
  conversationId: string | null
  content: string
  attachmentIds: string[]
  attachments: readonly UploadedAttachment[]
  /** Title of a new conversation. */
  title: string
  createdAt: string
  /**
   * The service's time of the newest message known when sending; for a new conversation, of the newest
   * conversation. Null if none was loaded.
   */
  after: string | null
  /** The name of the model asked; null for a plain message to the members. */
  askFrom: string | null
  /** The model that the text names. */
  mention?: { id: string; label: string; company: string }
  brainId: string | null
  reasoning?: string
  /**
   * Of a question to a laboratory, whose name stands for the workspace: the fields that only its request has.
   */
  laboratory?: object
}

export type OutgoingMessage = Omit<SendSnapshot, 'after'>

export interface UploadedAttachment {
  id: string
  name: string
  mediaType: string
  sizeBytes: number | null
  url: string
}

export const storedAttachment = record<UploadedAttachment>({
  id,
  name: text,
  mediaType: text,
  sizeBytes: expect((raw) => raw === null || Number.isFinite(raw)),
  url: text,
})
