/** What a plain answer tells back. */
export interface ReceivedQuestion {
  quote: string
  modelName: string
  effort?: string
  webSearch?: boolean
  files: string[]
  brainName?: string
  /** From the asker's chat instructions, while they are in use. */
  nickname?: string
}
