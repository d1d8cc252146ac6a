/*
 * Turns a tool call into the data a card needs: icon, text key, state flags, parsed results and
 * raw evidence. The display state is worked out first from the call and the streaming flag, and
 * the flags, the text key and the parsing of output follow from it. A completed save to the brain
 * also yields a receipt.
 */
import { displayToolState, isToolBusy, type ToolCall } from '@/content/parts/contentSegments'
import {
  type CompletedSave,
  getToolRegistryEntry,
  prettyToolJson,
  SAVE_TO_BRAIN_TOOL,
  type ToolEvidence,
  toolStatusLabel,
} from '@/content/tools/assistantToolEvidence'
import { unwrapToolOutput } from '@/content/tools/toolOutput'
import {
  parseBrainSaveReceipt,
  parseWebSearchResults,
  type WebSearchResult,
} from '@/content/tools/toolResults'

interface ToolCard {
  icon: string
  statusKey: string
  isRunning: boolean
  isFailed: boolean
  isExpandable: boolean
  /** Takes the place of the whole card. */
  receipt: CompletedSave | null
  results: WebSearchResult[] | null
  raw: ToolEvidence
}

/** Tools with their own texts → tool whose icon they use. */
const KNOWN_TOOLS = new Map([
  ['webSearch', 'webSearch'],
  [SAVE_TO_BRAIN_TOOL, SAVE_TO_BRAIN_TOOL],
  ['search_brain', 'webSearch'],
  ['get_brain_entries', 'get_brain_entries'],
  ['get_entry_neighbors', 'get_entry_neighbors'],
])
/**
 * Shared entry for tools missing from KNOWN_TOOLS; it replaces their real name, so they get the
 * general icon and texts.
 */
const OTHER_TOOL = ''

export function describeToolCard(call: ToolCall, streaming: boolean): ToolCard {
  const state = displayToolState(call, streaming)
  const isDone = state === 'done'
  // Output is parsed as a receipt once the call is done; a save that reports an error gives none
  // and stays an expandable card.
  const save = isDone && call.toolName === SAVE_TO_BRAIN_TOOL ? parseBrainSaveReceipt(call.output) : null
  const receipt = save?.status === 'completed' ? save : null
  const toolName = KNOWN_TOOLS.has(call.toolName) ? call.toolName : OTHER_TOOL
  return {
    icon: getToolRegistryEntry(KNOWN_TOOLS.get(toolName) ?? OTHER_TOOL).icon,
    statusKey: toolStatusLabel({ ...call, toolName }, state),
    isRunning: isToolBusy(state),
    isFailed: state === 'error' || state === 'interrupted',
    isExpandable: !receipt && !isToolBusy(state),
    receipt,
    results: isDone ? parseWebSearchResults(call.output) : null,
    raw: {
      kind: 'raw',
      input: prettyToolJson(call.input ?? call.inputText),
      output: prettyToolJson(unwrapToolOutput(call.output)),
    },
  }
}
