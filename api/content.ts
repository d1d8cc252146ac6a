/** Content parts of messages. Live parts have a `seq`, stored ones don't. */

interface Live {
  seq?: number
}

type Part<Type extends string, Fields = object> = { type: Type } & Fields & Live

export type ContentPart =
  | Part<'start' | 'start-step' | 'finish-step' | 'reasoning-part-finish' | 'finish'>
  | Part<'reasoning-start' | 'reasoning-end' | 'text-start' | 'text-end', { id?: string }>
  | Part<'reasoning-delta' | 'text-delta', { id?: string; text?: string; delta?: string }>
  | Part<'reasoning' | 'text', { text: string }>
  | Part<'tool-input-start' | 'tool-input-end', { id: string; toolName: string }>
  | Part<'tool-input-delta', { id: string; toolName: string; delta: string }>
  | Part<'tool-call', { toolCallId: string; toolName: string; input: unknown }>
  | Part<'tool-result', { toolCallId: string; toolName: string; input?: unknown; output: unknown }>
  | Part<
      'tool-error',
      { toolCallId: string; toolName: string; input?: unknown; errorText?: string; error?: string }
    >
  | Part<'image', { image: string; mediaType?: string; filename?: string }>
  | Part<'file', { data: string; mediaType?: string; filename?: string }>
  | Part<'council-response', { modelName: string; label: string; text: string }>
  | Part<
      'council-evaluation',
      {
        modelName: string
        evaluations: { label: string; strengths: string; weaknesses: string }[]
        finalRanking: string[]
      }
    >
  | Part<
      'council-ranking-summary',
      { rankings: { label: string; modelName: string; averageRank: number; rankingsCount: number }[] }
    >
  | Part<
      'agentic-research-run',
      {
        topic: string
        status: string
        depth: number
        breadth: number
        totalQueries: number
        totalAcceptedResults: number
        researchModel: string
        synthesisModel: string
        startedAt: string | null
        completedAt: string | null
      }
    >
  | Part<'agentic-research-query', { query: string; depth: number; order: number }>
  | Part<'agentic-research-source', { query: string; title: string; url: string; snippet: string }>
  | Part<
      'agentic-research-learning',
      { query: string; sourceUrl: string; learning: string; followUpQuestions: string[] }
    >
  | Part<'agentic-research-progress', { completedQueries: number; acceptedResults: number }>

/** A streamed part. Its other fields depend on its type. */
export interface StreamPart {
  type: string
  seq: number
  [field: string]: unknown
}

/** Part types stored unchanged. Text is stored as whole blocks, the rest is dropped. */
export const KEPT_PART_TYPES: ReadonlySet<string> = new Set<ContentPart['type']>([
  'tool-call',
  'tool-result',
  'tool-error',
  'image',
  'file',
  'council-response',
  'council-evaluation',
  'council-ranking-summary',
  'agentic-research-run',
  'agentic-research-query',
  'agentic-research-source',
  'agentic-research-learning',
])
