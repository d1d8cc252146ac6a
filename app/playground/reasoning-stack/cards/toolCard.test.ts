/*
 * Checks how a tool call becomes a card, for running, interrupted, failed and finished calls.
 * Expectations are partial: toMatchObject compares the listed fields and ignores the others.
 */
import { expect, it } from 'vitest'
import type { ToolCall } from '@/content/parts/contentSegments'
import { describeToolCard } from './toolCard'

const call = (toolName: string, state: ToolCall['state'], output?: unknown): ToolCall => ({
  kind: 'tool',
  key: 'call',
  toolCallId: 'call',
  toolName,
  inputText: '',
  errorText: null,
  state,
  output,
})
const SAVED = { status: 'completed', brainId: 'b', brainName: 'Atlas', saved: 2, conflicts: 0 }

// The first two cases pass the same running call; with streaming off it counts as interrupted, and
// so as failed and expandable. The save cases show that a completed save yields a receipt and
// cannot be expanded, while an error status leaves an ordinary expandable card.
it.each([
  [
    call('webSearch', 'running'),
    true,
    { statusKey: 'assistant-tool-web-search-running', isExpandable: false },
  ],
  [
    call('webSearch', 'running'),
    false,
    { statusKey: 'assistant-tool-web-search-interrupted', isExpandable: true, isFailed: true },
  ],
  [call('webSearch', 'error', { results: [] }), false, { statusKey: 'assistant-tool-failed', results: null }],
  [call('webSearch', 'done', { results: [] }), false, { results: [], isExpandable: true }],
  [call('search_brain', 'done'), false, { icon: expect.stringContaining('magnifier') }],
  [
    call('delete_from_brain', 'done'),
    false,
    { statusKey: 'assistant-tool-done', icon: expect.stringContaining('widget') },
  ],
  [call('save_to_brain', 'done', SAVED), false, { receipt: { saved: 2 }, isExpandable: false }],
  [
    call('save_to_brain', 'done', { status: 'error', code: 'full' }),
    false,
    { statusKey: 'assistant-tool-brain-save-error', receipt: null, isExpandable: true },
  ],
])('describes call %#', (segment, streaming, expected) => {
  expect(describeToolCard(segment, streaming)).toMatchObject(expected)
})
