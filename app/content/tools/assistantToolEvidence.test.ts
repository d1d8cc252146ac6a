/*
 * Checks what a tool call shows at each stage: its status text, its subject while the arguments
 * arrive, and the evidence it leaves behind. The tables feed hand-made calls to the exported
 * functions and compare kinds and text keys, so the wording of translations plays no part.
 */
import { REACTION_TOOL_NAME } from '@api/reactions'
import { expect, it } from 'vitest'
import type { DisplayToolState, ToolCall } from '../parts/contentSegments'
import {
  buildToolEvidence,
  evidenceCountLabel,
  firstStringFromPartialJson,
  formatSimilarity,
  getToolRegistryEntry,
  prettyToolJson,
  reactionEmojiFromTool,
  toolPrimaryInput,
  toolStatusLabel,
} from './assistantToolEvidence'

/**
 * A finished call without input or output; each test adds just the fields it is about.
 */
const call = (toolName: string, fields: Partial<ToolCall> = {}): ToolCall => ({
  kind: 'tool',
  key: 'c1',
  toolCallId: 'c1',
  toolName,
  inputText: '',
  errorText: null,
  state: 'done',
  ...fields,
})

const saved = { status: 'completed', brainId: 'b', brainName: 'Atlas', saved: 2, conflicts: 0 }

// The display state is passed separately from the call's own `state`, which stays `done` in every
// row. A null label reads as undefined through `?.key`, hence the last column.
it.each<[string, ToolCall, DisplayToolState, string, string | undefined]>([
  ['a running call', call('search_brain'), 'running', 'none', undefined],
  ['a reaction', call(REACTION_TOOL_NAME, { output: { ok: true } }), 'done', 'none', undefined],
  ['a receipt', call('save_to_brain', { output: saved }), 'done', 'receipt', undefined],
  [
    'a failed save',
    call('save_to_brain', { output: { status: 'error', code: 'x' } }),
    'done',
    'raw',
    undefined,
  ],
  [
    'web results',
    call('search_brain', { output: { results: [] } }),
    'done',
    'web',
    'assistant-evidence-sources',
  ],
  ['no memories', call('search_brain', { output: { hits: [] } }), 'done', 'brain', 'assistant-evidence-none'],
  ['a failed search', call('webSearch', { input: { query: 'q' } }), 'error', 'raw', undefined],
  ['an unknown tool without anything', call('x'), 'done', 'none', undefined],
])('shows %s as its evidence', (_, tool, state, kind, countKey) => {
  const evidence = buildToolEvidence(tool, state)
  expect(evidence.kind).toBe(kind)
  expect(evidenceCountLabel(evidence)?.key).toBe(countKey)
})

// A save that answers with an error gets its own text although its state is `done`. `constructor`
// must reach the generic text and not a property inherited from Object.
it.each<[ToolCall, DisplayToolState, string]>([
  [call('webSearch'), 'input-streaming', 'assistant-tool-web-search-running'],
  [call('webSearch'), 'error', 'assistant-tool-failed'],
  [call('delete_from_brain'), 'error', 'assistant-tool-brain-delete-error'],
  [
    call('save_to_brain', { output: { status: 'error', code: 'x' } }),
    'done',
    'assistant-tool-brain-save-error',
  ],
  [call('constructor'), 'done', 'assistant-tool-done'],
])('names the state of $toolName', (tool, state, key) => {
  expect(toolStatusLabel(tool, state)).toBe(key)
})

it('treats names of built-in properties as unknown tools', () => {
  expect(getToolRegistryEntry('toString').family).toBe('other')
})

// A lone backslash at the end is left out, so the words before it survive. A cut unicode escape is
// matched but cannot be decoded, which gives null.
it.each([
  ['{"query":"night tr', 'night tr'],
  ['{"limit":5,"query":"a \\"b\\" c","x":"y"}', 'a "b" c'],
  ['{"query":"a\\', 'a'],
  ['{"query":"a\\u00', null],
  ['{"query":', null],
  ['', null],
])('reads the first text of %s', (json, text) => {
  expect(firstStringFromPartialJson(json)).toBe(text)
})

it('finds the subject and the emoji while the arguments type out', () => {
  // The number and the blank string are passed over, so the third argument is the subject.
  expect(toolPrimaryInput(call('x', { input: { limit: 3, blank: ' ', query: 'trains' } }))).toBe('trains')
  expect(toolPrimaryInput(call('x', { inputText: '{"query":"tra' }))).toBe('tra')
  expect(reactionEmojiFromTool(call(REACTION_TOOL_NAME, { inputText: '{"emoji":"👍' }))).toBe('👍')
  // Text that is not a reaction emoji is refused even when it stands in the right field.
  expect(reactionEmojiFromTool(call(REACTION_TOOL_NAME, { input: { emoji: 'no emoji' } }))).toBeNull()
})

it('formats numbers and JSON for people', () => {
  // Values up to 1 are fractions and larger ones percents: 0.91 and 87 become 91% and 87%, while 1
  // means 100%.
  expect([0.91, 1, 87, null, Number.NaN].map((value) => formatSimilarity(value))).toEqual([
    '91%',
    '100%',
    '87%',
    null,
    null,
  ])
  // The locale decides the digits as well as the percent sign.
  expect(formatSimilarity(0.5, 'fa')).toBe('۵۰٪')
  expect(prettyToolJson('{"a":1}')).toBe('{\n  "a": 1\n}')
  expect(prettyToolJson('plain')).toBe('plain')
  // Empty text counts as nothing to show, unlike text that merely fails to parse.
  expect(prettyToolJson('')).toBeNull()
})
