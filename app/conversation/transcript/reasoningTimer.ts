import { buildContentTimeline } from '@/content/timeline/contentTimeline'
import type { TranscriptMessage } from '../transcript-rows/transcriptRows'

export interface ObservedAnswer {
  messageId: string
  parts: TranscriptMessage['contentParts']
  reasoningOverlay?: TranscriptMessage['reasoningOverlay']
  streaming: boolean
}

export type ReasoningDurations = ReadonlyMap<string, ReadonlyMap<string, number>>

interface ReasoningStep {
  startedAt: number | null
  durationMs: number | null
  settled: boolean
}

const NONE: ReasoningDurations = new Map()

/** Measures the duration of reasoning that streams while on screen. */
export function createReasoningTimer(clock: () => number = () => performance.now()) {
  const stepsOf = new Map<string, ReasoningStep[]>()
  let durations = NONE
  let askedAt: number | null = null

  /** `isAwaiting`: the last question has no answer yet. */
  function observe(answers: readonly ObservedAnswer[], isAwaiting = false): ReasoningDurations {
    const now = clock()
    if (isAwaiting) askedAt ??= now
    const next = new Map<string, ReadonlyMap<string, number>>()
    for (const answer of answers) {
      // Not streamed in this window.
      if (!answer.streaming && !stepsOf.has(answer.messageId)) continue
      const measured = measure(answer, now)
      if (measured.size > 0) next.set(answer.messageId, measured)
    }
    if (!isAwaiting && answers.at(-1)?.parts.length) askedAt = null
    if (!isSame(next, durations)) durations = next
    return durations
  }

  function measure({ messageId, parts, reasoningOverlay, streaming }: ObservedAnswer, now: number) {
    const steps = stepsOf.get(messageId) ?? []
    stepsOf.set(messageId, steps)
    const measured = new Map<string, number>()
    const reasoning = buildContentTimeline(parts, reasoningOverlay).segments.filter(
      (segment) => segment.kind === 'reasoning',
    )
    for (const [position, segment] of reasoning.entries()) {
      const settled = segment.settled || !streaming
      // Short reasoning may finish before its first part arrives. It is timed from the question.
      const wasMissed = position === 0 && settled && streaming && askedAt !== null
      steps[position] ??= { startedAt: null, durationMs: wasMissed ? now - askedAt! : null, settled: true }
      const step = steps[position]
      if (settled && !step.settled && step.startedAt !== null && step.durationMs === null) {
        step.durationMs = Math.max(0, now - step.startedAt)
      } else if (!settled && step.settled) {
        step.startedAt = now
        step.durationMs = null
      }
      step.settled = settled
      if (step.durationMs) measured.set(segment.key, step.durationMs)
    }
    return measured
  }

  return {
    observe,
    reset() {
      stepsOf.clear()
      askedAt = null
      durations = NONE
    },
  }
}

function isSame(a: ReasoningDurations, b: ReasoningDurations): boolean {
  return (
    a.size === b.size &&
    [...a].every(([id, segments]) => {
      const others = b.get(id)
      return (
        others?.size === segments.size &&
        [...segments].every(([key, duration]) => others.get(key) === duration)
      )
    })
  )
}
