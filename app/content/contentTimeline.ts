import { attachmentFromPart, type PartAttachment } from './partAttachments'
import { isRecord, numberOf, recordsOf, textOf, textsOf } from './partFields'
import { toolOutputEnvelopeType, unwrapToolOutput } from './toolOutput'

/** Live and stored parts alike. What they hold is read with care, since it comes from outside. */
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

export type ToolState = 'input-streaming' | 'running' | 'done' | 'error'
/** An unfinished call of an answer that no longer streams is shown as interrupted. */
export type DisplayToolState = ToolState | 'interrupted'

export interface ToolCall {
  kind: 'tool'
  key: string
  toolCallId: string
  toolName: string
  /** The arguments as they type out; emptied once `input` is known. */
  inputText: string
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
  unknownPartTypes: readonly string[]
}

/** Reasoning kept from the live stream; stored messages carry none. */
export interface ReasoningOverlayEntry {
  key: string
  text: string
  beforeNonReasoningIndex: number
}

export interface ReasoningGroup {
  kind: 'reasoning-group'
  key: string
  segments: ReasoningSegment[]
  settled: boolean
}

export type GroupedSegment = Exclude<ContentSegment, ReasoningSegment> | ReasoningGroup

type Fields = Record<string, unknown>

const TIMELINE_MEMO_OVERLAYS = 4
const IGNORED_PART_TYPES = new Set(['start', 'start-step', 'finish-step', 'reasoning-part-finish'])
const NO_OVERLAY: readonly ReasoningOverlayEntry[] = Object.freeze([])

const timelines = new WeakMap<
  readonly AnswerPart[],
  { overlay: readonly ReasoningOverlayEntry[]; timeline: ContentTimeline }[]
>()
const overlays = new WeakMap<readonly AnswerPart[], readonly ReasoningOverlayEntry[]>()
const streams = new WeakMap<object, { parts: readonly AnswerPart[]; reader: PartReader }>()

/**
 * Turns the parts of an answer, live or stored, into what the views draw. The result is shared by all
 * callers: pass the same arrays for unchanged content, and change neither them nor the timeline.
 */
export function buildContentTimeline(
  parts: readonly AnswerPart[],
  overlay: readonly ReasoningOverlayEntry[] = NO_OVERLAY,
): ContentTimeline {
  const usedOverlay = overlay.length ? overlay : NO_OVERLAY
  const known = timelines.get(parts) ?? []
  const hit = known.find((entry) => entry.overlay === usedOverlay)
  if (hit) return hit.timeline
  const timeline = applyReasoningOverlay(readParts(parts), usedOverlay)
  timelines.set(parts, [...known, { overlay: usedOverlay, timeline }].slice(-TIMELINE_MEMO_OVERLAYS))
  return timeline
}

export function extractReasoningOverlay(parts: readonly AnswerPart[]): readonly ReasoningOverlayEntry[] {
  const known = overlays.get(parts)
  if (known) return known
  const entries: ReasoningOverlayEntry[] = []
  let before = 0
  for (const segment of buildContentTimeline(parts).segments) {
    if (segment.kind !== 'reasoning') before += isStored(segment) ? 1 : 0
    else if (segment.text.trim())
      entries.push({ key: segment.key, text: segment.text, beforeNonReasoningIndex: before })
  }
  overlays.set(parts, entries)
  return entries
}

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

/** Settled reasoning without words, which some providers send: no view has anything to show for it. */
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

/** A growing stream sends a longer list at every flush: only what is new is read. */
function readParts(parts: readonly AnswerPart[]): ContentTimeline {
  const first = parts[0]
  if (!isRecord(first)) return new PartReader().readOn(parts)
  const stream = streams.get(first)
  const grown =
    stream && stream.parts.length <= parts.length && stream.parts.every((part, i) => part === parts[i])
  const reader = grown ? stream.reader : new PartReader()
  streams.set(first, { parts, reader })
  return reader.readOn(parts)
}

class PartReader {
  private segments: ContentSegment[] = []
  private unknownPartTypes: string[] = []
  private finished = false
  private read = 0
  private numbered = 0
  /** Places of segments that no timeline holds yet. */
  private own = new Set<number>()
  /** Where the newest segment of a kind and id stands. */
  private places = {
    reasoning: new Map<string, number>(),
    text: new Map<string, number>(),
    tool: new Map<string, number>(),
    other: new Map<string, number>(),
  }

  readOn(parts: readonly AnswerPart[]): ContentTimeline {
    for (; this.read < parts.length; this.read++) {
      const part: unknown = parts[this.read]
      if (isRecord(part) && typeof part.type === 'string') this.add(part.type, part)
    }
    const segments = this.segments.slice()
    this.own.clear()
    return {
      segments,
      phase: timelinePhase(segments, this.finished),
      finished: this.finished,
      unknownPartTypes: this.unknownPartTypes.slice(),
    }
  }

  private add(type: string, part: Fields) {
    switch (type) {
      case 'reasoning-start':
      case 'reasoning-delta':
      case 'reasoning-end':
        return this.stream('reasoning', part)
      case 'text-start':
      case 'text-delta':
      case 'text-end':
        return this.stream('text', part)
      case 'reasoning':
      case 'text':
        this.append('', { kind: type, key: this.number(type), text: textOf(part.text), settled: true })
        return
      case 'tool-input-start':
      case 'tool-input-delta':
      case 'tool-input-end':
        return this.tool(part, textOf(part.id))
      case 'tool-call':
      case 'tool-result':
      case 'tool-error':
        return this.tool(part, textOf(part.toolCallId))
      case 'image':
      case 'file': {
        const attachment = attachmentFromPart(part, this.number(type))
        if (attachment) this.segments.push(attachment)
        return
      }
      case 'council-response': {
        const label = textOf(part.label)
        const key = label ? `council-response:${label}` : this.number('council-response')
        const { modelName, text } = part
        return this.upsert({
          kind: 'council-response',
          key,
          label,
          modelName: textOf(modelName),
          text: textOf(text),
        })
      }
      case 'council-evaluation': {
        const modelName = textOf(part.modelName)
        return this.upsert({
          kind: 'council-evaluation',
          key: modelName ? `council-evaluation:${modelName}` : this.number('council-evaluation'),
          modelName,
          evaluations: recordsOf(part.evaluations).map((entry) => ({
            label: textOf(entry.label),
            strengths: textOf(entry.strengths),
            weaknesses: textOf(entry.weaknesses),
          })),
          finalRanking: textsOf(part.finalRanking),
        })
      }
      case 'council-ranking-summary':
        return this.upsert({
          kind: 'council-ranking',
          key: 'council-ranking',
          rankings: recordsOf(part.rankings).map((entry) => ({
            label: textOf(entry.label),
            modelName: textOf(entry.modelName),
            averageRank: numberOf(entry.averageRank) ?? 0,
            rankingsCount: numberOf(entry.rankingsCount) ?? 0,
          })),
        })
      case 'agentic-research-run':
        return this.researchRun(part)
      case 'agentic-research-query': {
        const depth = numberOf(part.depth) ?? 1
        const order = numberOf(part.order) ?? 0
        const query = textOf(part.query)
        const key = `research-query:${depth}:${order}:${query}`
        return this.upsert({ kind: 'research-query', key, query, depth, order })
      }
      case 'agentic-research-source': {
        const query = textOf(part.query)
        const url = textOf(part.url)
        return this.upsert({
          kind: 'research-source',
          key: `research-source:${query}|${url}`,
          query,
          title: textOf(part.title),
          url,
          snippet: textOf(part.snippet),
        })
      }
      case 'agentic-research-learning': {
        const sourceUrl = textOf(part.sourceUrl)
        const learning = textOf(part.learning)
        return this.upsert({
          kind: 'research-learning',
          key: `research-learning:${sourceUrl}|${learning}`,
          query: textOf(part.query),
          sourceUrl,
          learning,
          followUpQuestions: textsOf(part.followUpQuestions),
        })
      }
      case 'agentic-research-progress': {
        const run = this.currentRun()
        if (!run) return
        return this.upsert({
          ...run,
          totalQueries: numberOf(part.completedQueries) ?? run.totalQueries,
          totalAcceptedResults: numberOf(part.acceptedResults) ?? run.totalAcceptedResults,
        })
      }
      case 'finish':
        this.finished = true
        return
      default:
        if (!IGNORED_PART_TYPES.has(type) && !this.unknownPartTypes.includes(type))
          this.unknownPartTypes.push(type)
    }
  }

  private stream(kind: 'reasoning' | 'text', part: Fields) {
    const id = textOf(part.id)
    const segment =
      this.ownSegment<ReasoningSegment | TextSegment>(kind, id) ??
      this.append(id, { kind, key: id || this.number(kind), text: '', settled: false })
    if (part.type === `${kind}-delta`) segment.text += textOf(part.text) || textOf(part.delta)
    else if (part.type === `${kind}-end`) segment.settled = true
  }

  private tool(part: Fields, id: string) {
    const call =
      this.ownSegment<ToolCall>('tool', id) ??
      this.append<ToolCall>(id, {
        kind: 'tool',
        key: id || this.number('tool'),
        toolCallId: id,
        toolName: '',
        inputText: '',
        errorText: null,
        state: 'input-streaming',
      })
    call.toolName ||= textOf(part.toolName)
    advanceToolCall(call, part)
  }

  private researchRun(part: Fields) {
    const previous = this.currentRun()
    const status = part.status === 'completed' || part.status === 'aborted' ? part.status : 'running'
    this.upsert({
      kind: 'research-run',
      key: 'research-run',
      status,
      topic: textOf(part.topic) || previous?.topic || '',
      researchModel: textOf(part.researchModel) || previous?.researchModel || '',
      synthesisModel: textOf(part.synthesisModel) || previous?.synthesisModel || '',
      depth: numberOf(part.depth) ?? previous?.depth ?? 0,
      breadth: numberOf(part.breadth) ?? previous?.breadth ?? 0,
      totalQueries: numberOf(part.totalQueries) ?? previous?.totalQueries ?? 0,
      totalAcceptedResults: numberOf(part.totalAcceptedResults) ?? previous?.totalAcceptedResults ?? 0,
      startedAt: textOf(part.startedAt) || previous?.startedAt || null,
      completedAt: textOf(part.completedAt) || previous?.completedAt || null,
    })
  }

  private currentRun() {
    const place = this.places.other.get('research-run')
    return place === undefined ? undefined : (this.segments[place] as ResearchRunSegment)
  }

  private upsert(segment: CouncilSegment | ResearchSegment) {
    const place = this.places.other.get(segment.key)
    if (place !== undefined) this.segments[place] = segment
    else {
      this.places.other.set(segment.key, this.segments.length)
      this.segments.push(segment)
    }
  }

  private append<Segment extends ReasoningSegment | TextSegment | ToolCall>(id: string, segment: Segment) {
    if (id) this.places[segment.kind].set(id, this.segments.length)
    this.own.add(this.segments.length)
    this.segments.push(segment)
    return segment
  }

  /** The newest segment with this id, free to be changed: one that a timeline holds is copied first. */
  private ownSegment<Segment extends ContentSegment>(kind: 'reasoning' | 'text' | 'tool', id: string) {
    const place = id ? this.places[kind].get(id) : undefined
    if (place === undefined) return
    if (!this.own.has(place)) {
      this.own.add(place)
      this.segments[place] = { ...this.segments[place]! }
    }
    return this.segments[place] as Segment
  }

  private number(prefix: string) {
    return `${prefix}:${this.numbered++}`
  }
}

function advanceToolCall(call: ToolCall, part: Fields) {
  switch (part.type) {
    case 'tool-input-delta':
      call.inputText += textOf(part.delta)
      return
    case 'tool-input-end':
      if (call.state === 'input-streaming') call.state = 'running'
      return
    case 'tool-call':
      call.input = part.input
      call.inputText = ''
      if (call.state === 'input-streaming') call.state = 'running'
      return
    case 'tool-result': {
      call.input = part.input ?? call.input
      call.output = part.output
      const failed = toolOutputEnvelopeType(part.output)?.startsWith('error-') ?? false
      call.errorText = failed ? errorTextOf(unwrapToolOutput(part.output)) : null
      call.state = failed ? 'error' : 'done'
      return
    }
    case 'tool-error':
      call.input = part.input ?? call.input
      call.errorText = textOf(part.errorText) || textOf(part.error) || null
      call.state = 'error'
  }
}

function errorTextOf(value: unknown): string | null {
  if (typeof value === 'string') return value
  try {
    return JSON.stringify(value) ?? null
  } catch {
    return null
  }
}

/** Empty texts leave no trace on the stored message, so they can't count as places in it. */
function isStored(segment: ContentSegment) {
  return segment.kind !== 'text' || segment.text !== ''
}

function applyReasoningOverlay(
  timeline: ContentTimeline,
  overlay: readonly ReasoningOverlayEntry[],
): ContentTimeline {
  if (!overlay.length || timeline.segments.some((segment) => segment.kind === 'reasoning')) return timeline
  const stored = timeline.segments.filter(isStored)
  const slots = new Map<number, ReasoningSegment[]>()
  for (const { key, text, beforeNonReasoningIndex: index } of overlay) {
    if (!text.trim()) continue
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
