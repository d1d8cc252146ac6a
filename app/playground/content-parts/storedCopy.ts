import type { StreamPart } from '@api/content'
import { toStoredParts } from '@api/fixtures/storedParts'
import { extractReasoningOverlay } from '@/content/timeline/contentTimeline'

/** Stored messages have no reasoning, so the streamed reasoning is added as an overlay. */
export function storedCopyOf(parts: readonly StreamPart[]) {
  return {
    parts: toStoredParts(parts).filter(({ type }) => type !== 'reasoning'),
    reasoningOverlay: extractReasoningOverlay(parts),
  }
}
