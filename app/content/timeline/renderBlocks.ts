/*
 * Turns grouped content segments into the ordered blocks that a message draws: texts, attachments
 * and rails of activity. `buildRenderBlocks` walks the segments once, and reasoning and tool calls
 * go through `activityItem` and are collected in the current rail until a text or an attachment
 * interrupts it. After the walk it may add a thinking item and an empty anchor, in that order.
 * `blockPlaces` then derives keys from positions in the finished list, so it needs the blocks in
 * their final order.
 */
import {
  type AttachmentSegment,
  type DisplayToolState,
  displayToolState,
  type GroupedSegment,
  isCouncilSegment,
  isResearchSegment,
  type ReasoningGroup,
  type TextSegment,
  type TimelinePhase,
  type ToolCall,
} from '../parts/contentSegments'

export type SegmentDurations = ReadonlyMap<string, number>

export type ActivityItem = ReasoningItem | ToolItem | { kind: 'thinking'; key: 'thinking' }

export interface ReasoningItem {
  kind: 'reasoning'
  key: string
  group: ReasoningGroup
  text: string
  /**
   * True while this reasoning may still grow; it also keeps the thinking item away.
   */
  live: boolean
  /**
   * Null when no time is known, which includes a total of 0.
   */
  durationMs: number | null
  stepCount: number
}

export interface ToolItem {
  kind: 'tool'
  key: string
  segment: ToolCall
  state: DisplayToolState
}

/**
 * Only the anchor may lack a segment: it holds the place of a first text that has not arrived.
 */
export type RenderBlock =
  | { kind: 'text-anchor'; key: 'text-anchor'; segment: TextSegment | null }
  | { kind: 'text'; key: string; segment: TextSegment }
  | { kind: 'attachment'; key: string; segment: AttachmentSegment }
  | { kind: 'activity'; key: string; items: ActivityItem[] }

export interface RenderBlockOptions {
  /** The caller draws the first text itself. */
  usesAdapterText: boolean
  streaming: boolean
  phase: TimelinePhase
  segmentDurations?: SegmentDurations | undefined
}

/** Groups consecutive steps into one rail. */
export function buildRenderBlocks(
  grouped: readonly GroupedSegment[],
  options: RenderBlockOptions,
): RenderBlock[] {
  const { usesAdapterText, streaming, phase, segmentDurations } = options
  const blocks: RenderBlock[] = []
  // Set by the first text, so later texts become ordinary blocks and at most one anchor exists.
  let anchored = false
  let hasLiveReasoning = false

  // Extends the last block if it is a rail, else opens a new one. The rail is named after its
  // first item, so its key stays the same as items are added: r1 followed by c1 is still
  // `activity:r1`.
  function addItem(item: ActivityItem) {
    const last = blocks.at(-1)
    if (last?.kind === 'activity') last.items.push(item)
    else blocks.push({ kind: 'activity', key: `activity:${item.key}`, items: [item] })
  }

  for (const [index, segment] of grouped.entries()) {
    // Councils and research have views of their own.
    if (isCouncilSegment(segment) || isResearchSegment(segment)) continue
    switch (segment.kind) {
      case 'text':
        if (usesAdapterText && !anchored) {
          anchored = true
          blocks.push({ kind: 'text-anchor', key: 'text-anchor', segment })
        } else blocks.push({ kind: 'text', key: segment.key, segment })
        break
      case 'image':
      case 'file':
        blocks.push({ kind: 'attachment', key: segment.key, segment })
        break
      case 'reasoning-group':
      case 'tool': {
        // The position is taken from the whole list, skipped councils and research included, so a
        // reasoning group followed by one of them is no longer last.
        const item = activityItem(segment, {
          streaming,
          isLast: index === grouped.length - 1,
          segmentDurations,
        })
        hasLiveReasoning ||= item.kind === 'reasoning' && item.live
        addItem(item)
        break
      }
      default:
        // Fails to compile when a new segment kind has no case above.
        segment satisfies never
    }
  }
  // Runs after the loop so that the item lands at the end of the last rail, and before the empty
  // anchor, which would otherwise cut it off from that rail.
  if (showsThinkingItem(streaming, phase, hasLiveReasoning)) addItem({ kind: 'thinking', key: 'thinking' })
  if (usesAdapterText && !anchored) blocks.push({ kind: 'text-anchor', key: 'text-anchor', segment: null })
  return blocks
}

export function activityItem(
  segment: ReasoningGroup | ToolCall,
  context: { streaming: boolean; isLast: boolean; segmentDurations?: SegmentDurations | undefined },
): ReasoningItem | ToolItem {
  if (segment.kind === 'tool')
    return { kind: 'tool', key: segment.key, segment, state: displayToolState(segment, context.streaming) }
  // An unsettled group is live wherever it stands, a settled one only while it is last, and
  // neither once streaming is over.
  return {
    kind: 'reasoning',
    key: segment.key,
    group: segment,
    text: segment.segments.map(({ text }) => text).join('\n\n'),
    live: context.streaming && (!segment.settled || context.isLast),
    durationMs: reasoningGroupDuration(segment, context.segmentDurations),
    stepCount: segment.segments.length,
  }
}

/**
 * Keys blocks by kind and index. Stored parts have other ids than streamed ones but the same order, so the
 * elements are kept when the stream ends.
 */
export function blockPlaces(blocks: readonly RenderBlock[]): string[] {
  // The anchor needs no number because there is at most one. Anchor, rail, text, rail gives
  // `text-anchor`, `activity:0`, `text:0`, `activity:1`.
  const counts = { text: 0, attachment: 0, activity: 0 }
  return blocks.map(({ kind }) => (kind === 'text-anchor' ? kind : `${kind}:${counts[kind]++}`))
}

export function showsThinkingItem(
  streaming: boolean,
  phase: TimelinePhase,
  hasLiveReasoning: boolean,
): boolean {
  return streaming && phase === 'thinking' && !hasLiveReasoning
}

export function reasoningGroupDuration(group: ReasoningGroup, durations?: SegmentDurations): number | null {
  // Segments without a measured time add 0, so the total covers the known ones only.
  const total = group.segments.reduce((sum, { key }) => sum + (durations?.get(key) ?? 0), 0)
  return total || null
}
