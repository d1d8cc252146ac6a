/*
 * Decides what the interface says and shows about a tool call. The registry maps a tool name to
 * its family, icon and text keys, and `toolStatusLabel` picks one of those keys from the display
 * state. `buildToolEvidence` reads the output of a finished call as a receipt, web results or
 * memories, and falls back to the raw input and output when nothing fits. The remaining functions
 * find a readable subject or emoji in the arguments, including arguments that are still incomplete
 * JSON.
 */
import { isReactionEmoji, REACTION_TOOL_NAME } from '@api/reactions'
import { resolveNumberLocale } from '@/foundation/i18n/locales'
import { type DisplayToolState, isToolBusy, type ToolCall } from '../parts/contentSegments'
import { firstText, isRecord } from '../parts/partFields'
import { unwrapToolOutput } from './toolOutput'
import {
  type BrainDeleteReceipt,
  type BrainEvidence,
  type BrainSaveReceipt,
  parseBrainDeleteReceipt,
  parseBrainMemories,
  parseBrainSaveReceipt,
  parseWebSearchResults,
  type WebSearchResult,
} from './toolResults'

/**
 * Serves both as registry key and in the branches that read receipts, so the two cannot drift
 * apart.
 */
export const SAVE_TO_BRAIN_TOOL = 'save_to_brain'
export const DELETE_FROM_BRAIN_TOOL = 'delete_from_brain'

export interface ToolRegistryEntry {
  family: 'web' | 'brain' | 'reaction' | 'other'
  icon: string
  /** Texts of the states; a state without its own takes the generic one. */
  runningKey: string | null
  doneKey: string | null
  interruptedKey: string | null
  failedKey: string | null
  /** What the generic texts call the tool. */
  nameKey: string | null
  /** The arguments hold nothing that a person could read. */
  opaqueSubject: boolean
}

export type CompletedSave = Extract<BrainSaveReceipt, { status: 'completed' }>

/** The result of a finished call. */
export type ToolEvidence =
  | { kind: 'none' }
  | { kind: 'receipt'; receipt: CompletedSave }
  | { kind: 'delete-receipt'; receipt: Extract<BrainDeleteReceipt, { status: 'completed' }> }
  | { kind: 'web'; results: WebSearchResult[] }
  | BrainEvidence
  | { kind: 'raw'; input: string | null; output: string | null }

export const BRAIN_EVIDENCE_HEADING_KEYS: Record<BrainEvidence['mode'], string> = {
  hits: 'assistant-evidence-brain-hits',
  entries: 'assistant-evidence-brain-entries',
  neighbors: 'assistant-evidence-brain-neighbors',
}

const BRAIN_MARK = 'brain-mark brain-mark--sm'

/**
 * Filled by `tool`, a hoisted function declaration, which is why it can be called above its
 * definition. Look entries up through `getToolRegistryEntry`, which covers unknown names.
 */
export const TOOL_REGISTRY: Readonly<Record<string, ToolRegistryEntry>> = {
  webSearch: tool('web', 'icon-[solar--magnifier-linear]', 'web-search'),
  [SAVE_TO_BRAIN_TOOL]: tool('brain', BRAIN_MARK, 'brain-save'),
  [DELETE_FROM_BRAIN_TOOL]: tool('brain', BRAIN_MARK, 'brain-delete', { fails: true, opaqueSubject: true }),
  search_brain: tool('brain', BRAIN_MARK, 'brain-search'),
  get_brain_entries: tool('brain', BRAIN_MARK, 'brain-read'),
  get_entry_neighbors: tool('brain', 'icon-[solar--link-linear]', 'brain-neighbors', { opaqueSubject: true }),
  [REACTION_TOOL_NAME]: tool('reaction', 'icon-[solar--sticker-smile-circle-linear]', 'react', {
    fails: true,
    opaqueSubject: true,
  }),
}

/**
 * The null keys send every state to its generic text.
 */
const UNKNOWN_TOOL: ToolRegistryEntry = {
  family: 'other',
  icon: 'icon-[solar--widget-linear]',
  runningKey: null,
  doneKey: null,
  interruptedKey: null,
  failedKey: null,
  nameKey: null,
  opaqueSubject: false,
}

export function getToolRegistryEntry(toolName: string): ToolRegistryEntry {
  // The own-property check matters because a plain object inherits names such as `toString`;
  // without it such a tool name would return a function in place of an entry.
  return (Object.hasOwn(TOOL_REGISTRY, toolName) && TOOL_REGISTRY[toolName]) || UNKNOWN_TOOL
}

/** The key of its text, which may name the tool. */
export function toolStatusLabel(call: ToolCall, state: DisplayToolState): string {
  const entry = getToolRegistryEntry(call.toolName)
  // A null key falls back to the generic text, so a failed `webSearch` gives
  // `assistant-tool-failed`.
  const label = (key: string | null, generic: string) => key ?? `assistant-tool-${generic}`
  if (isToolBusy(state)) return label(entry.runningKey, 'running')
  if (state === 'error') return label(entry.failedKey, 'failed')
  if (state === 'interrupted') return label(entry.interruptedKey, 'interrupted')
  // A call can finish normally while its answer reports an error, so the answer is read before the
  // done text is chosen. This check comes after the busy, error and interrupted states, which
  // never look at the output.
  if (call.toolName === SAVE_TO_BRAIN_TOOL && parseBrainSaveReceipt(call.output)?.status === 'error')
    return 'assistant-tool-brain-save-error'
  if (call.toolName === DELETE_FROM_BRAIN_TOOL && parseBrainDeleteReceipt(call.output)?.status === 'error')
    return 'assistant-tool-brain-delete-error'
  return label(entry.doneKey, 'done')
}

export function buildToolEvidence(call: ToolCall, state: DisplayToolState): ToolEvidence {
  const { family } = getToolRegistryEntry(call.toolName)
  // A running call has no result yet, and reactions show no evidence in any state.
  if (isToolBusy(state) || family === 'reaction') return { kind: 'none' }
  // Failed and interrupted calls skip the parsers and show raw data. So does a finished call whose
  // output no parser accepts.
  return (state === 'done' && readableEvidence(call, family)) || rawEvidence(call)
}

export function evidenceCountLabel(evidence: ToolEvidence): { key: string; count: number } | null {
  // An empty web list keeps this key with a count of 0, whereas an empty memory list gets a key of
  // its own below.
  if (evidence.kind === 'web') return { key: 'assistant-evidence-sources', count: evidence.results.length }
  if (evidence.kind !== 'brain') return null
  // The entry whose neighbours were asked for is held in `root`, so it is not counted here.
  const count = evidence.memories.length
  if (!count) return { key: 'assistant-evidence-none', count }
  return {
    key: evidence.mode === 'neighbors' ? 'assistant-evidence-links' : 'assistant-evidence-memories',
    count,
  }
}

/**
 * Receipts are complete as they stand and do not open.
 */
export function isExpandableEvidence({ kind }: ToolEvidence): boolean {
  return kind === 'web' || kind === 'brain' || kind === 'raw'
}

/** Services send both fractions and percents. */
export function formatSimilarity(value: number | null | undefined, locale = 'en'): string | null {
  // Also refuses NaN and the infinities, which would otherwise be formatted as text.
  if (value == null || !Number.isFinite(value)) return null
  // 1 itself counts as a fraction: 0.91 gives 91%, 1 gives 100%, and 87 becomes 0.87 and gives
  // 87%.
  const fraction = value <= 1 ? value : value / 100
  return fraction.toLocaleString(resolveNumberLocale(locale), { style: 'percent' })
}

export function prettyToolJson(value: unknown): string | null {
  if (value === undefined || value === null || value === '') return null
  try {
    // Strings are parsed first so that JSON held as text is indented too. Plain text makes the
    // parser throw and is returned unchanged by the catch.
    const parsed: unknown = typeof value === 'string' ? JSON.parse(value) : value
    // `JSON.stringify` returns undefined for values such as functions, hence the fallback.
    return JSON.stringify(parsed, null, 2) ?? String(value)
  } catch {
    return String(value)
  }
}

/** The call's main argument, also while it is streaming. */
export function toolPrimaryInput({ input, inputText }: ToolCall): string | null {
  // The first string that is not blank wins, in key order and whatever its name: `{ limit: 3,
  // blank: ' ', query: 'trains' }` gives `trains`.
  const words = isRecord(input)
    ? Object.values(input).find((value): value is string => typeof value === 'string' && value.trim() !== '')
    : null
  // The streamed text is consulted when the parsed input gives no words, so the result may end in
  // the middle of one.
  return words ?? (inputText ? firstStringFromPartialJson(inputText) : null)
}

export function reactionEmojiFromTool({ input, inputText }: ToolCall): string | null {
  const candidates = [
    isRecord(input) ? input.emoji : null,
    inputText ? firstStringFromPartialJson(inputText) : null,
  ]
  // Parsed input comes first, but a candidate that is no reaction emoji is passed over, so the
  // streamed text can still supply one.
  return candidates.find((text): text is string => typeof text === 'string' && isReactionEmoji(text)) ?? null
}

export function firstStringFromPartialJson(text: string): string | null {
  // Matches the first quoted key followed by a quoted value, without asking for the closing quote.
  // Escapes are consumed in pairs, so `\"` does not end the value and a single backslash at the
  // end stays outside it. Numbers do not match, so `{"limit":5,"query":"a` gives `a`.
  const value = text.match(/"(?:[^"\\]|\\.)*"\s*:\s*"((?:[^"\\]|\\.)*)/s)?.[1]
  if (value === undefined) return null
  try {
    return JSON.parse(`"${value}"`)
  } catch {
    return null
  }
}

function tool(
  family: ToolRegistryEntry['family'],
  icon: string,
  texts: string,
  { fails = false, opaqueSubject = false } = {},
): ToolRegistryEntry {
  // All text keys derive from this stem: `web-search` gives `assistant-tool-web-search-running`
  // and so on. With `fails` the tool has its own error text and no name; without it the name is
  // there for the generic failure text.
  const key = `assistant-tool-${texts}`
  return {
    family,
    icon,
    runningKey: `${key}-running`,
    doneKey: `${key}-done`,
    interruptedKey: `${key}-interrupted`,
    failedKey: fails ? `${key}-error` : null,
    nameKey: fails ? null : `${key}-name`,
    opaqueSubject,
  }
}

function readableEvidence(call: ToolCall, family: ToolRegistryEntry['family']): ToolEvidence | null {
  if (call.toolName === SAVE_TO_BRAIN_TOOL) {
    const receipt = parseBrainSaveReceipt(call.output)
    // Only a completed receipt ends the search here; an error answer goes on and normally ends up
    // as raw evidence.
    if (receipt?.status === 'completed') return { kind: 'receipt', receipt }
  }
  if (call.toolName === DELETE_FROM_BRAIN_TOOL) {
    const receipt = parseBrainDeleteReceipt(call.output)
    if (receipt?.status === 'completed') return { kind: 'delete-receipt', receipt }
  }
  // Tried for every family and before the memories, because a Brain's answer may also hold
  // `results`. If each entry has a `url`, or the list is empty, it is shown as web results.
  const results = parseWebSearchResults(call.output)
  if (results) return { kind: 'web', results }
  // Deletions are kept from the memory parser, so an answer that is not a completed receipt is
  // shown raw.
  if (family !== 'brain' || call.toolName === DELETE_FROM_BRAIN_TOOL) return null
  // The `entryId` that was asked for lets the parser set that entry apart from its neighbours.
  return parseBrainMemories(call.output, isRecord(call.input) ? firstText(call.input, 'entryId') : null)
}

function rawEvidence(call: ToolCall): ToolEvidence {
  // The argument text stands in while there is no parsed input.
  const input = prettyToolJson(call.input ?? call.inputText)
  const output = prettyToolJson(unwrapToolOutput(call.output))
  // Null on both sides means there is nothing to open.
  return input === null && output === null ? { kind: 'none' } : { kind: 'raw', input, output }
}
