/** Data that a plain answer lists. */
export interface ReceivedQuestion {
  quote: string
  modelName: string
  effort?: string
  files: string[]
  brainName?: string
  /** From the asker's chat instructions, while they are in use. */
  nickname?: string
}

/** What came with a question to the laboratory; the answer ends by naming it. */
export interface ReceivedWithRun {
  webSearch: boolean
  files: string[]
}
