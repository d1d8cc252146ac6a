/*
 * Checks the wording of both block summaries and of the evidence tallies and chips in tables of
 * cases. The stubs carry just the fields that the summaries read, hence the casts.
 */
import { expect, it } from 'vitest'
import type { ActivityItem } from '@/content/timeline/renderBlocks'
import type { ToolEvidence } from '@/content/tools/assistantToolEvidence'
import { parseBrainMemories, parseWebSearchResults } from '@/content/tools/toolResults'
import { evidenceChips, evidenceTally, ledgerSummary, traceSummary } from './workSummary'

const call = (toolName: string) => ({ kind: 'tool', segment: { toolName } }) as ActivityItem
const thought = (stepCount: number, durationMs: number | null) =>
  ({ kind: 'reasoning', stepCount, durationMs }) as ActivityItem
/**
 * Zero gives null, which is how a block without measured reasoning time loses its "Worked for"
 * part.
 */
const seconds = (milliseconds: number) => (milliseconds ? `${milliseconds / 1000}s` : null)
/**
 * 9000 and 5000 ms add up to 14 s. The web search comes first although a Brain search ran before
 * it, since the order is that of the noun table.
 */
const ALL_KINDS = 'Worked for 14s · 1 web search · 2 Brain reads'

it.each<[ActivityItem[], string, string]>([
  [
    [thought(1, 9000), call('search_brain'), call('webSearch'), thought(2, 5000), call('get_brain_entries')],
    ALL_KINDS,
    ALL_KINDS,
  ],
  [
    [call('save_to_brain'), call('x'), call('y')],
    '1 Brain read · 2 tool calls',
    '1 Brain save · 2 tool calls',
  ],
  [[thought(3, null)], 'Worked on it', 'Thought in 3 steps'],
  [[thought(3, 2000)], 'Worked for 2s', 'Worked for 2s'],
  [[{ kind: 'thinking', key: 'thinking' }], 'Worked on it', 'Worked on it'],
])('sums up block %#', (items, trace, ledger) => {
  expect([traceSummary(items, seconds), ledgerSummary(items, seconds)]).toEqual([trace, ledger])
})

const web = (...urls: string[]): ToolEvidence => ({
  kind: 'web',
  results: parseWebSearchResults({ results: urls.map((url) => ({ url })) })!,
})
/**
 * The name of the list decides the wording: 'hits' are tallied as memories, 'neighbors' as links.
 */
const brain = (list: string, ...titles: string[]) =>
  parseBrainMemories({ [list]: titles.map((title) => ({ entryId: title, title })) })!

it.each<[ToolEvidence, string | null, string[]]>([
  [
    web('https://a.example/1', 'https://b.example', 'https://www.a.example/2'),
    '3 sources',
    ['a.example', 'b.example'],
  ],
  [brain('hits', 'Plan'), '1 memory', ['Plan']],
  [brain('neighbors', 'Plan', 'Queue'), '2 links', ['Plan', 'Queue']],
  [brain('hits'), 'no matches', []],
  [{ kind: 'raw', input: '{}', output: null }, null, []],
])('tallies evidence %#', (evidence, tally, chips) => {
  expect(evidenceTally(evidence)).toBe(tally)
  expect(evidenceChips(evidence).map(({ label }) => label)).toEqual(chips)
})
