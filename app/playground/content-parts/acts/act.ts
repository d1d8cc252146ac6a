import type { ActivityItem } from '@/content/timeline/renderBlocks'
import type { ToolEvidence, ToolRegistryEntry } from '@/content/tools/assistantToolEvidence'

/** Props of every candidate: one activity block of a turn. */
export interface CandidateProps {
  items: readonly ActivityItem[]
  /** It is the last block of a streaming turn. */
  live: boolean
  streaming: boolean
  isDark: boolean
  messageKey: string
}

/** An activity item in the words and tones that all candidates share. */
export interface Act {
  key: string
  kind: ActivityItem['kind']
  item: ActivityItem
  /** The verb of a call, or the label of a reasoning block. */
  title: string
  subject: string | null
  /** Title and subject in one line. */
  caption: string
  /** What names it best where there is room for one thing only. */
  shortLabel: string
  tally: string | null
  receiptText: string | null
  tool: ToolRegistryEntry | null
  evidence: ToolEvidence
  tone: 'failed' | 'brain' | 'plain'
  isWorking: boolean
  isExpandable: boolean
}

export const isFailed = (act: Act) => act.tone === 'failed'
