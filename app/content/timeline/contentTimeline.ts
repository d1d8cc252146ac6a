/*
 * Builds timelines with two layers of reuse: finished ones by array and overlay, and readers by an
 * answer's first part. On a miss the parts go through a PartReader, and then the overlay's
 * reasoning is set between the segments. The opposite direction takes the reasoning and its places
 * out of a timeline, so both must count places alike.
 */
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import type { ReasoningOverlayEntry } from '@/server-state/messages/chatMessage'
import {
  type AnswerPart,
  type ContentSegment,
  type ContentTimeline,
  type ReasoningSegment,
  timelinePhase,
} from '../parts/contentSegments'
import { isRecord } from '../parts/partFields'
import { PartReader } from './partReader'

const TIMELINE_MEMO_OVERLAYS = 4
const NO_OVERLAY: readonly ReasoningOverlayEntry[] = Object.freeze([])

const timelines = new WeakMap<
  readonly AnswerPart[],
  { overlay: readonly ReasoningOverlayEntry[]; timeline: ContentTimeline }[]
>()
/**
 * The key is the first part, which a longer copy of the list still shares.
 */
const streams = new WeakMap<object, { parts: readonly AnswerPart[]; reader: PartReader }>()

/** Converts an answer's parts into segments. Results are cached by array and shared: don't mutate them. */
export function buildContentTimeline(
  parts: readonly AnswerPart[],
  overlay: readonly ReasoningOverlayEntry[] = NO_OVERLAY,
): ContentTimeline {
  const usedOverlay = overlay.length ? overlay : NO_OVERLAY
  const known = timelines.get(parts) ?? []
  const hit = known.find((entry) => entry.overlay === usedOverlay)
  if (hit) return hit.timeline
  const timeline = applyReasoningOverlay(readParts(parts), usedOverlay)
  // A hit doesn't move its entry, so the one added first is dropped first.
  timelines.set(parts, [...known, { overlay: usedOverlay, timeline }].slice(-TIMELINE_MEMO_OVERLAYS))
  return timeline
}

/**
 * A place is the number of stored segments before the reasoning: for text, reasoning, tool,
 * reasoning, the places are 1 and 2.
 */
export const extractReasoningOverlay = memoizeByObject(
  (parts: readonly AnswerPart[]): readonly ReasoningOverlayEntry[] => {
    const entries: ReasoningOverlayEntry[] = []
    let before = 0
    for (const segment of buildContentTimeline(parts).segments) {
      if (segment.kind !== 'reasoning') before += isStored(segment) ? 1 : 0
      else if (segment.text.trim())
        entries.push({ key: segment.key, text: segment.text, beforeNonReasoningIndex: before })
    }
    return entries
  },
)

/** Reads only the new parts of a streaming answer. */
function readParts(parts: readonly AnswerPart[]): ContentTimeline {
  const first = parts[0]
  if (!isRecord(first)) return new PartReader().readOn(parts)
  const stream = streams.get(first)
  // Parts are compared by identity. A reader can't take back what it has read, so a replaced,
  // inserted or removed part needs a new one.
  const grown =
    stream && stream.parts.length <= parts.length && stream.parts.every((part, i) => part === parts[i])
  const reader = grown ? stream.reader : new PartReader()
  streams.set(first, { parts, reader })
  return reader.readOn(parts)
}

/** Empty texts leave no trace on the stored message, so they can't count as places in it. */
function isStored(segment: ContentSegment) {
  return segment.kind !== 'text' || segment.text !== ''
}

function applyReasoningOverlay(
  timeline: ContentTimeline,
  overlay: readonly ReasoningOverlayEntry[],
): ContentTimeline {
  // Reasoning in the parts themselves takes precedence; adding the overlay as well could show it
  // twice.
  if (!overlay.length || timeline.segments.some((segment) => segment.kind === 'reasoning')) return timeline
  const stored = timeline.segments.filter(isStored)
  const slots = new Map<number, ReasoningSegment[]>()
  for (const { key, text, beforeNonReasoningIndex: index } of overlay) {
    if (!text.trim()) continue
    // With two stored segments, -1 and 0.5 become 0, while 9 becomes 2, the place after the last
    // one.
    const slot = Math.min(Math.max(Number.isInteger(index) ? index : 0, 0), stored.length)
    const reasoning: ReasoningSegment = { kind: 'reasoning', key, text, settled: true }
    slots.set(slot, [...(slots.get(slot) ?? []), reasoning])
  }
  if (!slots.size) return timeline
  const segments = [
    ...stored.flatMap((segment, slot) => [...(slots.get(slot) ?? []), segment]),
    ...(slots.get(stored.length) ?? []),
  ]
  return { ...timeline, segments, phase: timelinePhase(segments, timeline.finished) }
}
