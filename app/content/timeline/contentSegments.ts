/*
 * Defines the segments an answer is broken into and the pure functions that classify them. The
 * `kind` field discriminates the union, and the Council and research families are recognised by
 * its prefix. The last segment alone tells what an unfinished answer is doing, and neighbouring
 * reasoning can be folded into groups without touching the segments themselves.
 */
import type { PartAttachment } from '../attachments/partAttachments'

/** A live or stored part. Its fields aren't validated. */
export interface AnswerPart {
  type: string
}

export interface ReasoningSegment {
  kind: 'reasoning'
  key: string
  text: string
  /**
   * True once the end part was read, or from the start for reasoning that arrives whole or from an
   * overlay.
   */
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
  /**
   * Stays unset until a call, result or error part brings the arguments.
   */
  input?: unknown
  output?: unknown
  errorText: string | null
  state: ToolState
}

export type AttachmentSegment = PartAttachment

export interface CouncilResponseSegment {
  kind: 'council-response'
  key: string
  modelName: string
  label: string
  text: string
}

export interface CouncilEvaluationSegment {
  kind: 'council-evaluation'
  key: string
  modelName: string
  evaluations: { label: string; strengths: string; weaknesses: string }[]
  finalRanking: string[]
}

export interface CouncilRankingSegment {
  kind: 'council-ranking'
  key: string
  rankings: { label: string; modelName: string; averageRank: number; rankingsCount: number }[]
}

export type CouncilSegment = CouncilResponseSegment | CouncilEvaluationSegment | CouncilRankingSegment

export interface ResearchRunSegment {
  kind: 'research-run'
  key: string
  topic: string
  status: 'running' | 'completed' | 'aborted'
  depth: number
  breadth: number
  totalQueries: number
  totalAcceptedResults: number
  researchModel: string
  synthesisModel: string
  startedAt: string | null
  completedAt: string | null
}

export interface ResearchQuerySegment {
  kind: 'research-query'
  key: string
  query: string
  depth: number
  order: number
}

export interface ResearchSourceSegment {
  kind: 'research-source'
  key: string
  query: string
  title: string
  url: string
  snippet: string
}

export interface ResearchLearningSegment {
  kind: 'research-learning'
  key: string
  query: string
  sourceUrl: string
  learning: string
  followUpQuestions: string[]
}

export type ResearchSegment =
  ResearchRunSegment | ResearchQuerySegment | ResearchSourceSegment | ResearchLearningSegment

export type ContentSegment =
  ReasoningSegment | TextSegment | ToolCall | AttachmentSegment | CouncilSegment | ResearchSegment

export type TimelinePhase = 'thinking' | 'reasoning' | 'tool' | 'responding' | 'done'

export interface ContentTimeline {
  segments: readonly ContentSegment[]
  phase: TimelinePhase
  finished: boolean
  /**
   * Holds a type once however often it occurs, in order of first appearance.
   */
  unknownPartTypes: readonly string[]
}

export interface ReasoningGroup {
  kind: 'reasoning-group'
  key: string
  segments: ReasoningSegment[]
  settled: boolean
}

export type GroupedSegment = Exclude<ContentSegment, ReasoningSegment> | ReasoningGroup

/**
 * `finished` wins over everything, even a tool that is still running. Otherwise settled reasoning
 * or an ended tool gives 'thinking', because nothing has started after it yet, while a text or
 * attachment gives 'responding'.
 */
export function timelinePhase(segments: readonly ContentSegment[], finished: boolean): TimelinePhase {
  if (finished) return 'done'
  const last = segments.at(-1)
  if (!last) return 'thinking'
  if (last.kind === 'reasoning') return last.settled ? 'thinking' : 'reasoning'
  if (last.kind === 'tool') return isToolBusy(last.state) ? 'tool' : 'thinking'
  // A completed research run in last place still counts as 'tool': its status isn't looked at
  // here.
  return isCouncilSegment(last) || isResearchSegment(last) ? 'tool' : 'responding'
}

export function isToolBusy(state: DisplayToolState): boolean {
  return state === 'input-streaming' || state === 'running'
}

export function displayToolState(tool: ToolCall, streaming: boolean): DisplayToolState {
  // Only the busy states are replaced; 'done' and 'error' stay as they are when streaming ends.
  return !streaming && isToolBusy(tool.state) ? 'interrupted' : tool.state
}

export function isCouncilSegment(segment: { kind: string }): segment is CouncilSegment {
  // The guard rests on the prefix alone, so a new kind that starts with it must also join
  // CouncilSegment, or the narrowed type would be wrong.
  return segment.kind.startsWith('council-')
}

export function isResearchSegment(segment: { kind: string }): segment is ResearchSegment {
  return segment.kind.startsWith('research-')
}

/** Some providers send empty reasoning, which isn't shown. */
export function isBlankReasoning(segment: ContentSegment): boolean {
  // Empty reasoning that isn't settled doesn't count as blank, since its text may still come.
  return segment.kind === 'reasoning' && segment.settled && !segment.text.trim()
}

/** Also leaves out texts that have only begun: they would end a rail with nothing below it. */
export function hasContent(segment: ContentSegment): boolean {
  return !isBlankReasoning(segment) && (segment.kind !== 'text' || segment.text !== '')
}

/**
 * The segments r1, r2, a tool and r3 become a group r1 with two members, the tool, and a group r3.
 * A group takes its first member's key, so the key stays the same as members are added.
 */
export function groupReasoningSegments(segments: readonly ContentSegment[]): GroupedSegment[] {
  const grouped: GroupedSegment[] = []
  for (const segment of segments) {
    const last = grouped.at(-1)
    if (segment.kind !== 'reasoning') grouped.push(segment)
    else if (last?.kind === 'reasoning-group') {
      // The group was created in this call, so changing it leaves the input segments, which cached
      // timelines may share, untouched.
      last.segments.push(segment)
      // One open member keeps the whole group unsettled.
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
