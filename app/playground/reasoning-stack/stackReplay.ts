/*
 * Replays the scripted model turn as a function of one cursor. At load the fixture is laid out
 * once in consecutive slots; eventsAt then derives the events begun by a given cursor,
 * groupThoughtEvents folds them into groups, and stackStatus and groupLabel put them into words.
 * The functions keep no state between calls, so the cursor can jump back as well as forward.
 * Callers pass streaming themselves; the tests derive it as cursor below TOTAL_SLOTS.
 */
import type { ToolCall } from '@/content/parts/contentSegments'
import { REASONING_STACK_FIXTURE, type Thought, type ToolEvent } from './stackFixture'

export type ReplayedThought = Thought & { settled: boolean; visibleBody: string; measuredMs: number | null }
type ReplayedTool = ToolEvent & { settled: boolean }
export type ReplayedEvent = ReplayedThought | ReplayedTool

export type StackGroup =
  | { kind: 'tool'; key: string; event: ReplayedTool }
  | { kind: 'thoughts'; key: string; thoughts: ReplayedThought[]; live: boolean }

/** Props of every variant. */
export interface ThoughtGroupProps {
  thoughts: readonly ReplayedThought[]
  streaming: boolean
}

const SLOTS = layOutSlots()
const THOUGHT_COUNT = REASONING_STACK_FIXTURE.filter(({ kind }) => kind === 'thought').length

export const TOTAL_SLOTS = SLOTS.at(-1)?.end ?? 0

export function eventsAt(cursor: number): ReplayedEvent[] {
  // An event appears one slot after its start, so the slot where one event ends and the next
  // starts does not show the newcomer yet. At cursor 2 the first thought, which starts at 0, shows
  // two words.
  return SLOTS.filter(({ start }) => cursor > start).map(({ event, words, start, end }) => {
    const settled = cursor >= end
    if (event.kind === 'tool') return { ...event, settled }
    const visibleBody = words.slice(0, cursor - start).join('')
    return { ...event, settled, visibleBody, measuredMs: settled ? event.durationMs : null }
  })
}

/** A call ends the group of thoughts before it. Only the last group can be live. */
export function groupThoughtEvents(events: readonly ReplayedEvent[], streaming: boolean): StackGroup[] {
  const groups: StackGroup[] = []
  for (const event of events) {
    const last = groups.at(-1)
    if (event.kind === 'tool') groups.push({ kind: 'tool', key: event.key, event })
    else if (last?.kind === 'thoughts') last.thoughts.push(event)
    else groups.push({ kind: 'thoughts', key: `group:${event.key}`, thoughts: [event], live: false })
  }
  const last = groups.at(-1)
  if (last?.kind === 'thoughts') last.live = streaming
  return groups
}

export function stackStatus(events: readonly ReplayedEvent[], streaming: boolean) {
  if (!streaming) return { tone: 'neutral', text: 'settled' } as const
  // On the border between two events nothing is unsettled; the status then falls through to the
  // count of thoughts begun, such as step 4 at slot 130.
  const live = events.find(({ settled }) => !settled)
  if (live?.kind === 'tool')
    return { tone: 'caution', text: `tool · ${live.liveLabel.toLowerCase()}` } as const
  const step = events.filter(({ kind }) => kind === 'thought').length
  return { tone: 'good', text: `thinking · step ${step} of ${THOUGHT_COUNT}` } as const
}

export function toToolSegment({ key, toolName, input, output, settled }: ReplayedTool): ToolCall {
  return {
    kind: 'tool',
    key,
    toolCallId: key,
    toolName,
    inputText: '',
    input,
    output: settled ? output : undefined,
    errorText: null,
    state: settled ? 'done' : 'running',
  }
}

export function formatStepDuration(milliseconds: number): string {
  // Rounding comes before the split into minutes, so the seconds part cannot reach 60. The lower
  // limit turns 0 into 1s.
  const seconds = Math.max(1, Math.round(milliseconds / 1000))
  return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m ${seconds % 60}s`
}

export function sumThoughtMs(thoughts: readonly ReplayedThought[]): number {
  return thoughts.reduce((sum, { measuredMs }) => sum + (measuredMs ?? 0), 0)
}

export function groupLabel({ thoughts, streaming }: ThoughtGroupProps): string {
  if (streaming) return 'Thinking…'
  const total = sumThoughtMs(thoughts)
  // A total of 0, as when no thought has settled, would otherwise be written as 1s by the lower
  // limit in formatStepDuration.
  return total ? `Thought for ${formatStepDuration(total)}` : 'Thought process'
}

/** A thought takes one slot per word, a call its ticks. */
function layOutSlots() {
  let end = 0
  return REASONING_STACK_FIXTURE.map((event) => {
    // Trailing whitespace stays with its word, so joining the first words gives back the start of
    // the body unchanged. A body without words would take no slots.
    const words: string[] = event.kind === 'thought' ? (event.body.match(/\S+\s*/g) ?? []) : []
    const start = end
    end += event.kind === 'tool' ? event.ticks : words.length
    return { event, words, start, end }
  })
}
