/** A file that will go with the message. */
export interface ComposerAttachment {
  /** Temporary until the server assigns one. */
  id: string
  name: string
  mediaType: string
  sizeBytes: number | null
  url?: string
  status: 'queued' | 'uploading' | 'ready' | 'error'
  /** Not translated yet. */
  error?: string
}
