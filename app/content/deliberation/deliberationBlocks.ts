import {
  type ContentSegment,
  type CouncilSegment,
  groupReasoningSegments,
  isCouncilSegment,
  isResearchSegment,
  type ResearchSegment,
} from '../parts/contentSegments'
import { activityItem, type ReasoningItem, type ToolItem } from '../timeline/renderBlocks'

export type DeliberationBlock<Card> =
  | { kind: 'heading'; key: string; textKey: string }
  | { kind: 'activity'; key: string; items: (ReasoningItem | ToolItem)[] }
  | { kind: 'card'; key: string; segment: Card }

export type ResearchCard = Exclude<ResearchSegment, { kind: 'research-run' }>

const COUNCIL_STAGE_HEADINGS: Partial<Record<CouncilSegment['kind'], string>> = {
  'council-response': 'council-stage-responses',
  'council-evaluation': 'council-stage-evaluations',
}

/** Answers and evaluations each stand below a heading, given once. */
export function councilBlocks(segments: readonly ContentSegment[], streaming: boolean) {
  const blocks = deliberationBlocks(segments, streaming, isCouncilSegment)
  const headed = new Set<string>()
  return blocks.flatMap((block): DeliberationBlock<CouncilSegment>[] => {
    const textKey = block.kind === 'card' ? COUNCIL_STAGE_HEADINGS[block.segment.kind] : undefined
    if (!textKey || headed.has(textKey)) return [block]
    headed.add(textKey)
    return [{ kind: 'heading', key: textKey, textKey }, block]
  })
}

/** The run itself stands above the blocks. */
export function researchBlocks(segments: readonly ContentSegment[], streaming: boolean) {
  return deliberationBlocks(
    segments,
    streaming,
    (segment): segment is ResearchCard => isResearchSegment(segment) && segment.kind !== 'research-run',
  )
}

function deliberationBlocks<Card extends { kind: string; key: string }>(
  segments: readonly ContentSegment[],
  streaming: boolean,
  isCard: (segment: { kind: string }) => segment is Card,
): DeliberationBlock<Card>[] {
  const blocks: DeliberationBlock<Card>[] = []
  const grouped = groupReasoningSegments(segments)
  for (const [index, segment] of grouped.entries()) {
    if (isCard(segment)) blocks.push({ kind: 'card', key: segment.key, segment })
    else if (segment.kind === 'reasoning-group' || segment.kind === 'tool') {
      const item = activityItem(segment, { streaming, isLast: index === grouped.length - 1 })
      const last = blocks.at(-1)
      if (last?.kind === 'activity') last.items.push(item)
      else blocks.push({ kind: 'activity', key: `activity:${item.key}`, items: [item] })
    }
  }
  return blocks
}
