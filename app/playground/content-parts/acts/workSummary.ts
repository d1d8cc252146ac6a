/*
 * Puts the work of an activity block into short text: a tally and chips for one call's evidence,
 * and a one-line summary for the whole block. Both summaries share one builder and differ in how
 * they group calls and in what they say when it returns an empty string.
 */
import type { ActivityItem, ToolItem } from '@/content/timeline/renderBlocks'
import {
  getToolRegistryEntry,
  SAVE_TO_BRAIN_TOOL,
  type ToolEvidence,
} from '@/content/tools/assistantToolEvidence'

type DurationLabel = (milliseconds: number) => string | null

export interface EvidenceChip {
  key: string
  label: string
  favicon: string | null
  brain: boolean
}

/**
 * The key order here is the order of the parts in a summary, and the keys form the CallGroup type.
 */
const CALL_NOUNS = {
  web: ['web search', 'web searches'],
  read: ['Brain read', 'Brain reads'],
  save: ['Brain save', 'Brain saves'],
  other: ['tool call', 'tool calls'],
} as const
type CallGroup = keyof typeof CALL_NOUNS

const NOTHING_TO_COUNT = 'Worked on it'

/**
 * Null means that the evidence has nothing countable, whereas a Brain search without hits says 'no
 * matches'.
 */
export function evidenceTally(evidence: ToolEvidence): string | null {
  if (evidence.kind === 'web') return counted(evidence.results.length, 'source', 'sources')
  if (evidence.kind === 'receipt') return `${evidence.receipt.saved} saved`
  if (evidence.kind !== 'brain') return null
  const { length } = evidence.memories
  if (!length) return 'no matches'
  return evidence.mode === 'neighbors'
    ? counted(length, 'link', 'links')
    : counted(length, 'memory', 'memories')
}

/** One chip per domain or memory that a call read. */
export function evidenceChips(evidence: ToolEvidence): EvidenceChip[] {
  if (evidence.kind === 'brain')
    return evidence.memories.map(({ entryId, title }) => ({
      key: entryId,
      label: title,
      favicon: null,
      brain: true,
    }))
  if (evidence.kind !== 'web') return []
  // Keeps the first result of each domain, and with it that result's favicon. For domains a, b, a
  // the third finds index 0 instead of its own 2 and is dropped.
  return evidence.results
    .filter(({ domain }, index, all) => all.findIndex((other) => other.domain === domain) === index)
    .map(({ domain, favicon }) => ({ key: domain, label: domain, favicon, brain: false }))
}

/** The trace keeps completed saves apart, and counts every other call to the Brain as a read. */
export function traceSummary(items: readonly ActivityItem[], durationLabel: DurationLabel): string {
  return summary(items, durationLabel, groupByFamily) || NOTHING_TO_COUNT
}

export function ledgerSummary(items: readonly ActivityItem[], durationLabel: DurationLabel): string {
  const groupOf = (call: ToolItem) =>
    call.segment.toolName === SAVE_TO_BRAIN_TOOL ? 'save' : groupByFamily(call)
  // Steps appear only if there is neither a duration nor a call: three steps with no measured time
  // read 'Thought in 3 steps', but with 2000 ms 'Worked for 2s'.
  const steps = reasoningIn(items).reduce((sum, { stepCount }) => sum + stepCount, 0)
  const withoutCalls = steps ? `Thought in ${counted(steps, 'step', 'steps')}` : NOTHING_TO_COUNT
  return summary(items, durationLabel, groupOf) || withoutCalls
}

function summary(
  items: readonly ActivityItem[],
  durationLabel: DurationLabel,
  groupOf: (call: ToolItem) => CallGroup,
): string {
  const duration = durationLabel(
    reasoningIn(items).reduce((sum, { durationMs }) => sum + (durationMs ?? 0), 0),
  )
  const groups = items.filter((item) => item.kind === 'tool').map(groupOf)
  const calls = Object.entries(CALL_NOUNS).map(([group, [one, many]]) => {
    const count = groups.filter((other) => other === group).length
    // A count of zero stays 0 here, and the filter below removes it together with a missing
    // duration.
    return count && counted(count, one, many)
  })
  return [duration && `Worked for ${duration}`, ...calls].filter(Boolean).join(' · ')
}

/**
 * Never returns 'save': a saving tool of the Brain family counts as a read unless the caller tests
 * for it first, as the ledger does.
 */
function groupByFamily({ segment }: ToolItem): CallGroup {
  const { family } = getToolRegistryEntry(segment.toolName)
  if (family === 'web') return 'web'
  return family === 'brain' ? 'read' : 'other'
}

/**
 * The compiler infers a type predicate from this arrow, which lets the callers read `stepCount`
 * and `durationMs` without a cast.
 */
const reasoningIn = (items: readonly ActivityItem[]) => items.filter((item) => item.kind === 'reasoning')

const counted = (count: number, one: string, many: string) => `${count} ${count === 1 ? one : many}`
