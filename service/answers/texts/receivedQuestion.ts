/** What a plain answer tells back. */
export interface ReceivedQuestion {
  quote: string
  modelName: string
  effort?: string
  webSearch?: boolean
  files: string[]
  brainName?: string
}
