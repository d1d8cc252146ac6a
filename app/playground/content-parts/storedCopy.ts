import type { StreamPart } from '@api/content'
import { toStoredParts } from '@api/fixtures/storedParts'
import { extractReasoningOverlay } from '@/content/timeline/contentTimeline'

/** A stored message carries no reasoning: what was watched live comes back as an overlay. */
export function storedCopyOf(parts: readonly StreamPart[]) {
  return {
    parts: toStoredParts(parts).filter(({ type }) => type !== 'reasoning'),
    reasoningOverlay: extractReasoningOverlay(parts),
  }
}
