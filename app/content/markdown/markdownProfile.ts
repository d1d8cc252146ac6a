/** Settings for the pace at which streamed text is revealed. */
export interface PacingProfile {
  minCharsPerSecond: number
  maxCharsPerSecond: number
  /** Delay of the shown text behind the received text. */
  targetLatencyMs: number
  catchUpLatencyMs: number
  /** Number of waiting characters above which the pace increases. */
  catchUpThreshold: number
  maxCommitFps: number
  maxCharsPerCommit: number
  startDelayMs: number
}

export const TRANSCRIPT_SMOOTH_STREAMING: PacingProfile = {
  minCharsPerSecond: 120,
  maxCharsPerSecond: 6000,
  targetLatencyMs: 550,
  catchUpLatencyMs: 260,
  catchUpThreshold: 700,
  maxCommitFps: 60,
  maxCharsPerCommit: 100,
  startDelayMs: 60,
}

export const TRANSCRIPT_PARSE_COALESCE_MS = 24

export const TRANSCRIPT_REVEAL_DEFAULTS = { slice: 'none', enter: 'fade' } as const

interface RevisedRow {
  kind: string
  key: string
  revision: string
  message?: { id: string; role: string }
}

/**
 * While an answer streams, its row keeps one revision: a virtual list must not draw it anew at every chunk.
 * @public
 */
export function transcriptRowKey(row: RevisedRow, liveMessageId: string | null | undefined): string {
  const isLive = row.kind === 'message' && row.message?.role !== 'USER' && row.message?.id === liveMessageId
  return isLive ? `${row.key}:live` : row.revision
}
