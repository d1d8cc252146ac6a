/*
 * Folds a growing list of parts into segments and remembers how far it got, so that the next call
 * reads only what was added. Streamed texts, reasoning and tool calls are looked up by id and
 * changed in place, or copied first if a timeline already holds them. Council and research
 * segments are instead replaced whole under their key. Each timeline gets its own array over the
 * same segment objects, so segments that didn't change keep their identity.
 */
import type { ContentPart } from '@api/content'
import { attachmentFromPart } from '../attachments/partAttachments'
import {
  type AnswerPart,
  type ContentSegment,
  type ContentTimeline,
  type CouncilSegment,
  type ReasoningSegment,
  type ResearchRunSegment,
  type ResearchSegment,
  type TextSegment,
  type ToolCall,
  timelinePhase,
} from '../parts/contentSegments'
import { isRecord, numberOf, recordsOf, textOf, textsOf } from '../parts/partFields'
import { toolOutputEnvelopeType, unwrapToolOutput } from '../tools/toolOutput'

type Fields = Record<string, unknown>

/** Reads an answer's parts incrementally. */
export class PartReader {
  private segments: ContentSegment[] = []
  private unknownPartTypes: string[] = []
  /**
   * Nothing sets this back: parts after 'finish' still add segments, but the phase stays 'done'.
   */
  private finished = false
  private read = 0
  /**
   * One counter serves all prefixes, so a text and then an image without ids get `text:0` and
   * `image:1`.
   */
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

  /**
   * The list must begin with the parts read before, which isn't checked here. After a list of
   * three, a list of five reads only the indexes 3 and 4.
   */
  readOn(parts: readonly AnswerPart[]): ContentTimeline {
    for (; this.read < parts.length; this.read++) {
      const part: unknown = parts[this.read]
      // A part that can't be read is still counted in `read`, so it isn't tried again.
      if (isRecord(part) && typeof part.type === 'string') this.add(part.type as ContentPart['type'], part)
    }
    const segments = this.segments.slice()
    // From here on the returned timeline shares every segment. Without this, the next delta would
    // change a timeline that was already handed out.
    this.own.clear()
    return {
      segments,
      phase: timelinePhase(segments, this.finished),
      finished: this.finished,
      unknownPartTypes: this.unknownPartTypes.slice(),
    }
  }

  private add(type: ContentPart['type'], part: Fields) {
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
        // The empty id keeps a whole part out of `places`, so later deltas can't join it.
        this.append('', { kind: type, key: this.number(type), text: textOf(part.text), settled: true })
        return
      case 'tool-input-start':
      case 'tool-input-delta':
      case 'tool-input-end':
        // Input parts carry the call's id in `id`, the others in `toolCallId`; equal values lead
        // to the same segment.
        return this.tool(part, textOf(part.id))
      case 'tool-call':
      case 'tool-result':
      case 'tool-error':
        return this.tool(part, textOf(part.toolCallId))
      case 'image':
      case 'file': {
        const attachment = attachmentFromPart(part, this.number(type))
        // No part changes an attachment later, so it needs neither a place nor an entry in `own`.
        if (attachment) this.segments.push(attachment)
        return
      }
      case 'council-response': {
        const label = textOf(part.label)
        // With a label, a second response replaces the first; without one, a numbered key lets
        // each response stand on its own.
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
        // Depth and order belong to the key, so the same question asked at two depths stays two
        // segments.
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
        // Progress that comes before any run has nothing to update and is dropped.
        if (!run) return
        // The spread makes a new object, since a timeline may hold the old one. Counts that the
        // part leaves out are kept.
        return this.upsert({
          ...run,
          totalQueries: numberOf(part.completedQueries) ?? run.totalQueries,
          totalAcceptedResults: numberOf(part.acceptedResults) ?? run.totalAcceptedResults,
        })
      }
      case 'finish':
        this.finished = true
        return
      case 'start':
      // These make no segment, but need a case so that they aren't reported as unknown.
      case 'start-step':
      case 'finish-step':
      case 'reasoning-part-finish':
        return
      default: {
        // From a newer service: every type in the contract has its case.
        const unknown: never = type
        if (!this.unknownPartTypes.includes(unknown)) this.unknownPartTypes.push(unknown)
      }
    }
  }

  private stream(kind: 'reasoning' | 'text', part: Fields) {
    const id = textOf(part.id)
    // A delta or end also opens the segment if no start came before. A delta after the end still
    // adds its text, without making the segment unsettled again.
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
    // The first name that isn't empty stays, whichever part brings it.
    call.toolName ||= textOf(part.toolName)
    advanceToolCall(call, part)
  }

  /**
   * Merges a report with the run so far. Texts use `||`, so an empty one keeps the earlier value;
   * numbers use `??`, so a reported 0 counts. After depth 2, a report with depth 0 gives 0 and one
   * without depth gives 2.
   */
  private researchRun(part: Fields) {
    const previous = this.currentRun()
    // The status isn't taken over from the earlier report: without a known one, even a completed
    // run goes back to 'running'.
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
    // Compared with undefined because 0 is a valid place.
    return place === undefined ? undefined : (this.segments[place] as ResearchRunSegment)
  }

  private upsert(segment: CouncilSegment | ResearchSegment) {
    const place = this.places.other.get(segment.key)
    // Replacing the entry keeps its position and leaves timelines that hold the old object as they
    // were, so `own` isn't needed here.
    if (place !== undefined) this.segments[place] = segment
    else {
      this.places.other.set(segment.key, this.segments.length)
      this.segments.push(segment)
    }
  }

  private append<Segment extends ReasoningSegment | TextSegment | ToolCall>(id: string, segment: Segment) {
    // Place and ownership are noted before the push, while the length is still the index the
    // segment will get.
    if (id) this.places[segment.kind].set(id, this.segments.length)
    this.own.add(this.segments.length)
    this.segments.push(segment)
    return segment
  }

  /** Returns the newest segment with this id for mutation, copied if a timeline already uses it. */
  private ownSegment<Segment extends ContentSegment>(kind: 'reasoning' | 'text' | 'tool', id: string) {
    // Without the check for an empty id, all parts lacking one would be looked up under the same
    // key.
    const place = id ? this.places[kind].get(id) : undefined
    if (place === undefined) return
    // Only the first change after a readOn copies: forty deltas for one id in a single batch cost
    // one copy.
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

/**
 * Input parts move the state only from 'input-streaming' to 'running', so a late one doesn't
 * reopen an ended call. Results and errors set it outright, so the last of them wins.
 */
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
      // A result without input keeps what the call brought.
      call.input = part.input ?? call.input
      call.output = part.output
      const failed = toolOutputEnvelopeType(part.output)?.startsWith('error-') ?? false
      // The output `{ type: 'error-json', value: { code: 4 } }` gives the text `{"code":4}`. A
      // success sets null, which clears the error of an earlier try.
      call.errorText = failed ? errorTextOf(unwrapToolOutput(part.output)) : null
      call.state = failed ? 'error' : 'done'
      return
    }
    case 'tool-error':
      call.input = part.input ?? call.input
      // With no readable message the text is null, yet the state still becomes 'error'.
      call.errorText = textOf(part.errorText) || textOf(part.error) || null
      call.state = 'error'
  }
}

function errorTextOf(value: unknown): string | null {
  if (typeof value === 'string') return value
  try {
    // JSON.stringify returns undefined for undefined or a function and throws on a cycle or a
    // BigInt; either way the result is null, so an odd error value can't stop the reading.
    return JSON.stringify(value) ?? null
  } catch {
    return null
  }
}
