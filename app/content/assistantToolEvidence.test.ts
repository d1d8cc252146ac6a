import { describe, expect, it } from 'vitest'
import { REACTION_TOOL_NAME } from '../../api/reactions'
import {
  buildToolEvidence,
  evidenceCountLabel,
  firstStringFromPartialJson,
  formatSimilarity,
  getToolRegistryEntry,
  parseBrainDeleteReceipt,
  parseBrainMemories,
  parseBrainSaveReceipt,
  parseWebSearchResults,
  prettyToolJson,
  reactionEmojiFromTool,
  toolPrimaryInput,
  toolStatusLabel,
} from './assistantToolEvidence'
import type { DisplayToolState, ToolCall } from './contentSegments'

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

const saved = (fields = {}) => ({
  status: 'completed',
  brainId: 'b',
  brainName: 'Atlas',
  saved: 2,
  conflicts: 0,
  ...fields,
})
const entry = (entryId?: string) => ({ status: 'saved', entryId })

describe('Brain receipts', () => {
  it.each([
    ['several entries', saved(), { saved: 2, entryId: null }],
    [
      'one entry with its id',
      saved({ saved: 1, results: [entry('e1'), { status: 'similar_found' }] }),
      { entryId: 'e1' },
    ],
    ['a JSON envelope', { type: 'json', value: saved() }, { status: 'completed' }],
    ['an error', { status: 'error', code: 'full' }, { status: 'error', code: 'full' }],
  ])('reads %s', (_, output, expected) => {
    expect(parseBrainSaveReceipt(output)).toMatchObject(expected)
  })

  it.each([
    ['one entry without results', saved({ saved: 1 })],
    ['one entry that names two', saved({ saved: 1, results: [entry('e1'), entry('e2')] })],
    ['one entry without its id', saved({ saved: 1, results: [entry()] })],
    ['half an entry', saved({ saved: 0.5 })],
    ['a text envelope', { type: 'text', value: saved() }],
    ['an error without a code', { status: 'error' }],
    ['nothing', null],
  ])('refuses %s', (_, output) => {
    expect(parseBrainSaveReceipt(output)).toBeNull()
  })

  it('reads deletions', () => {
    const output = { status: 'completed', brainName: 'Atlas', deleted: 2, failed: 1 }
    expect(parseBrainDeleteReceipt({ type: 'json', value: output })).toEqual(output)
    expect(parseBrainDeleteReceipt({ status: 'error', code: 'x' })).toEqual({ status: 'error' })
    expect(parseBrainDeleteReceipt({ status: 'error' })).toBeNull()
  })
})

it('reads web results, all or none', () => {
  const results = [
    { url: 'https://www.a.example/x', title: '', image: 'i' },
    { url: 'not an address', title: 'T' },
  ]
  expect(parseWebSearchResults({ results })).toEqual([
    { url: results[0]!.url, title: results[0]!.url, domain: 'a.example', favicon: null, image: 'i' },
    { url: 'not an address', title: 'T', domain: 'not an address', favicon: null, image: null },
  ])
  expect(parseWebSearchResults({ results: [...results, { title: 'no address' }] })).toBeNull()
})

it('reads Brain memories from the first list there is', () => {
  const hits = [{ entryId: 'e1', similarity: 0.9 }]
  expect(parseBrainMemories({ hits, entries: [] })).toMatchObject({
    mode: 'hits',
    memories: [{ title: 'e1' }],
  })
  expect(parseBrainMemories({ hits: 3, entries: [{ id: 'e2', content: 'c' }] })).toMatchObject({
    mode: 'entries',
    memories: [{ entryId: 'e2', snippet: 'c' }],
  })
  expect(parseBrainMemories({ neighbors: [{ entryId: 'e1' }, { entryId: 'e2' }] }, 'e2')).toMatchObject({
    root: { entryId: 'e2' },
    memories: [{ entryId: 'e1' }],
  })
  expect(parseBrainMemories({ hits: [{ title: 'no id' }] })).toBeNull()
})

it.each<[string, ToolCall, DisplayToolState, string, string | undefined]>([
  ['a running call', call('search_brain'), 'running', 'none', undefined],
  ['a reaction', call(REACTION_TOOL_NAME, { output: { ok: true } }), 'done', 'none', undefined],
  ['a receipt', call('save_to_brain', { output: saved() }), 'done', 'receipt', undefined],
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
  expect(toolStatusLabel(tool, state).key).toBe(key)
})

it('treats names of built-in properties as unknown tools', () => {
  expect(getToolRegistryEntry('toString').family).toBe('other')
})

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
  expect(toolPrimaryInput(call('x', { input: { limit: 3, blank: ' ', query: 'trains' } }))).toBe('trains')
  expect(toolPrimaryInput(call('x', { inputText: '{"query":"tra' }))).toBe('tra')
  expect(reactionEmojiFromTool(call(REACTION_TOOL_NAME, { inputText: '{"emoji":"👍' }))).toBe('👍')
  expect(reactionEmojiFromTool(call(REACTION_TOOL_NAME, { input: { emoji: 'no emoji' } }))).toBeNull()
})

it('formats numbers and JSON for people', () => {
  expect([0.91, 1, 87, null, Number.NaN].map(formatSimilarity)).toEqual(['91%', '100%', '87%', null, null])
  expect(prettyToolJson('{"a":1}')).toBe('{\n  "a": 1\n}')
  expect(prettyToolJson('plain')).toBe('plain')
  expect(prettyToolJson('')).toBeNull()
})
