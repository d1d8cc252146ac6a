import type { ContentPart } from '@api/content'
import type { PartAttachment } from '../attachments/partAttachments'

/** A live or stored part. Its fields aren't validated. */
export interface AnswerPart {
  type: string
}

export interface ReasoningSegment {
  kind: 'reasoning'
  key: string
  text: string
  settled: boolean
}

export interface TextSegment {
  kind: 'text'
  key: string
  text: string
  settled: boolean
}

type ToolState = 'input-streaming' | 'running' | 'done' | 'error'
/** `interrupted`: an unfinished call of an answer that has ended. */
export type DisplayToolState = ToolState | 'interrupted'

export interface ToolCall {
  kind: 'tool'
  key: string
  toolCallId: string
  toolName: string
  /** The arguments' JSON while streaming; empty once `input` is set. */
  inputText: string
  input?: unknown
  output?: unknown
  errorText: string | null
  state: ToolState
}

export type AttachmentSegment = PartAttachment

/** The fields of a stored part, with the key by which later copies replace it. */
type SegmentOf<Kind extends string, Type extends ContentPart['type']> = { kind: Kind; key: string } & Omit<
  Extract<ContentPart, { type: Type }>,
  'type' | 'seq'
>

export type CouncilResponseSegment = SegmentOf<'council-response', 'council-response'>
export type CouncilEvaluationSegment = SegmentOf<'council-evaluation', 'council-evaluation'>
export type CouncilRankingSegment = SegmentOf<'council-ranking', 'council-ranking-summary'>
export type CouncilSegment = CouncilResponseSegment | CouncilEvaluationSegment | CouncilRankingSegment

export type ResearchRunSegment = SegmentOf<'research-run', 'agentic-research-run'> & {
  status: 'running' | 'completed' | 'aborted'
}
export type ResearchQuerySegment = SegmentOf<'research-query', 'agentic-research-query'>
export type ResearchSourceSegment = SegmentOf<'research-source', 'agentic-research-source'>
export type ResearchLearningSegment = SegmentOf<'research-learning', 'agentic-research-learning'>
export type ResearchSegment =
  ResearchRunSegment | ResearchQuerySegment | ResearchSourceSegment | ResearchLearningSegment

export type ContentSegment =
  ReasoningSegment | TextSegment | ToolCall | AttachmentSegment | CouncilSegment | ResearchSegment

export type TimelinePhase = 'thinking' | 'reasoning' | 'tool' | 'responding' | 'done'

export interface ContentTimeline {
  segments: readonly ContentSegment[]
  phase: TimelinePhase
  finished: boolean
  unknownPartTypes: readonly string[]
}

export interface ReasoningGroup {
  kind: 'reasoning-group'
  key: string
  segments: ReasoningSegment[]
  settled: boolean
}

export type GroupedSegment = Exclude<ContentSegment, ReasoningSegment> | ReasoningGroup

export function timelinePhase(segments: readonly ContentSegment[], finished: boolean): TimelinePhase {
  if (finished) return 'done'
  const last = segments.at(-1)
  if (!last) return 'thinking'
  if (last.kind === 'reasoning') return last.settled ? 'thinking' : 'reasoning'
  if (last.kind === 'tool') return isToolBusy(last.state) ? 'tool' : 'thinking'
  return isCouncilSegment(last) || isResearchSegment(last) ? 'tool' : 'responding'
}

export function isToolBusy(state: DisplayToolState): boolean {
  return state === 'input-streaming' || state === 'running'
}

export function displayToolState(tool: ToolCall, streaming: boolean): DisplayToolState {
  return !streaming && isToolBusy(tool.state) ? 'interrupted' : tool.state
}

export function isCouncilSegment(segment: { kind: string }): segment is CouncilSegment {
  return segment.kind.startsWith('council-')
}

export function isResearchSegment(segment: { kind: string }): segment is ResearchSegment {
  return segment.kind.startsWith('research-')
}

/** Some providers send empty reasoning, which isn't shown. */
export function isBlankReasoning(segment: ContentSegment): boolean {
  return segment.kind === 'reasoning' && segment.settled && !segment.text.trim()
}

/** Also leaves out texts that have only begun: they would end a rail with nothing below it. */
export function hasContent(segment: ContentSegment): boolean {
  return !isBlankReasoning(segment) && (segment.kind !== 'text' || segment.text !== '')
}

export function groupReasoningSegments(segments: readonly ContentSegment[]): GroupedSegment[] {
  const grouped: GroupedSegment[] = []
  for (const segment of segments) {
    const last = grouped.at(-1)
    if (segment.kind !== 'reasoning') grouped.push(segment)
    else if (last?.kind === 'reasoning-group') {
      last.segments.push(segment)
      last.settled &&= segment.settled
    } else
      grouped.push({
        kind: 'reasoning-group',
        key: segment.key,
        segments: [segment],
        settled: segment.settled,
      })
  }
  return grouped
}
