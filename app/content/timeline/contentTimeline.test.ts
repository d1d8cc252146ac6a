/*
 * Checks how parts become segments, how reasoning returns to stored answers, and what the caches
 * share. Most cases write parts by hand and compare keys, texts or states, while the fixtures
 * supply whole answers for the round trip from live to stored and for growing streams. Object
 * identity matters in the sharing tests: they tell a cached or untouched object from an equal one
 * that was built again. The last test sets a time limit for reading a long list.
 */
import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { buildParts, makePart, reasoningParts, textParts, toolRequestParts } from '@api/fixtures/partKit'
import { toStoredParts } from '@api/fixtures/storedParts'
import { describe, expect, it } from 'vitest'
import {
  type ContentSegment,
  displayToolState,
  groupReasoningSegments,
  type ToolCall,
} from '../parts/contentSegments'
import { buildContentTimeline, extractReasoningOverlay } from './contentTimeline'

type Fields = { type: string; [field: string]: unknown }
const segmentsOf = (parts: Fields[]) => buildContentTimeline(parts).segments
/**
 * Gives `key=text`, or `key=kind` for a segment without a text field, so one array checks
 * identity, order and content together.
 */
const outline = (segments: readonly ContentSegment[]) =>
  segments.map((segment) => `${segment.key}=${'text' in segment ? segment.text : segment.kind}`)
const fixture = (id: string) => CONTENT_PART_FIXTURES.find((entry) => entry.id === id)!.parts

describe('texts and reasoning', () => {
  // A filled `text` wins over `delta`, so 'ignored' is dropped; the last part has an empty `text`,
  // so its `delta` is used. The phase follows the last segment, t1, although the last part read
  // was reasoning.
  it('joins what belongs to one id, also across other segments', () => {
    const parts: Fields[] = [
      { type: 'reasoning-start', id: 'r1' },
      { type: 'reasoning-delta', id: 'r1', text: 'one ', delta: 'ignored' },
      { type: 'text-start', id: 't1' },
      { type: 'reasoning-delta', id: 'r1', text: '', delta: 'two' },
    ]
    const timeline = buildContentTimeline(parts)
    expect(outline(timeline.segments)).toEqual(['r1=one two', 't1='])
    expect(timeline.phase).toBe('responding')
  })

  // The same object stands in the list twice on purpose: parts are told apart by a running number,
  // not by identity.
  it('never joins parts without an id', () => {
    const delta = { type: 'text-delta', text: 'a' }
    expect(outline(segmentsOf([delta, delta, { type: 'text', text: 'b' }]))).toEqual([
      'text:0=a',
      'text:1=a',
      'text:2=b',
    ])
  })

  // The first three entries are passed over. A text whose `text` is a number still makes a
  // segment, with empty text, and 'start' is a known type that makes none, so only 'x' is
  // reported.
  it('skips what it cannot read and names what it does not know once', () => {
    const broken = [
      null,
      7,
      { type: 3 },
      { type: 'text', text: 5 },
      { type: 'x' },
      { type: 'x' },
      { type: 'start' },
    ]
    const timeline = buildContentTimeline(broken as never)
    expect(outline(timeline.segments)).toEqual(['text:0='])
    expect(timeline.unknownPartTypes).toEqual(['x'])
  })
})

describe('tool calls', () => {
  const call = { toolCallId: 'c1', toolName: 'lookup' }
  // Spreading makes a new array of the same part objects, so a call with a longer list resumes the
  // reader of the call before.
  const last = (...parts: Fields[]) => segmentsOf(parts).at(-1) as ToolCall

  it('follows a call from its first characters to its result', () => {
    const parts: Fields[] = [
      { type: 'tool-input-start', id: 'c1', toolName: 'lookup' },
      { type: 'tool-input-delta', id: 'c1', delta: '{"a"' },
      { type: 'tool-input-delta', id: 'c1', delta: ':1}' },
    ]
    expect(last(...parts)).toMatchObject({ state: 'input-streaming', inputText: '{"a":1}' })
    parts.push({ type: 'tool-input-end', id: 'c1' })
    expect(last(...parts)).toMatchObject({ state: 'running', toolName: 'lookup' })
    parts.push({ type: 'tool-call', ...call, input: { a: 1 } })
    // The complete call replaces the JSON collected from the deltas with its parsed input.
    expect(last(...parts)).toMatchObject({ state: 'running', inputText: '', input: { a: 1 } })
    // The segment itself stays 'running'; only the state to display depends on whether the answer
    // still streams.
    expect(displayToolState(last(...parts), false)).toBe('interrupted')
    parts.push({ type: 'tool-result', ...call, output: 3 })
    // The result part has no input of its own, so the one from the call is kept.
    expect(last(...parts)).toMatchObject({ state: 'done', input: { a: 1 }, output: 3 })
  })

  // An output of type `error-text` without a `value` isn't read as an error envelope, so it counts
  // as an ordinary result, just as a missing output does.
  it.each([
    [{ type: 'error-text', value: 'No luck' }, 'error', 'No luck'],
    [{ type: 'error-json', value: { code: 4 } }, 'error', '{"code":4}'],
    [{ type: 'json', value: {} }, 'done', null],
    [{ type: 'error-text' }, 'done', null],
    [undefined, 'done', null],
  ])('reads the output %j as %s', (output, state, errorText) => {
    expect(last({ type: 'tool-result', ...call, output })).toMatchObject({ state, errorText })
  })

  it('forgets the error of an earlier try', () => {
    const failed = { type: 'tool-error', ...call, error: 'Busy' }
    expect(last(failed)).toMatchObject({ state: 'error', errorText: 'Busy' })
    // The list starts with the same `failed` object, so the result is read on top of the failed
    // state rather than from scratch.
    expect(last(failed, { type: 'tool-result', ...call, output: 1 })).toMatchObject({
      state: 'done',
      errorText: null,
    })
  })
})

describe('Council and research', () => {
  // The key is made from the label, so the second answer of A takes the first place instead of
  // going after B.
  it('replaces a member’s answer where it stood', () => {
    const answer = (label: string, text: string) => ({ type: 'council-response', label, text })
    const segments = segmentsOf([answer('A', 'first'), answer('B', 'b'), answer('A', 'second')])
    expect(outline(segments)).toEqual(['council-response:A=second', 'council-response:B=b'])
  })

  // The first progress part finds no run to update and is dropped, so 9 shows up nowhere. The
  // second sets totalQueries to 4, which the last report keeps along with topic and depth. Its
  // unknown status reads as 'running', even after 'completed'.
  it('keeps what a later report of the run leaves out', () => {
    const segments = segmentsOf([
      { type: 'agentic-research-progress', completedQueries: 9 },
      { type: 'agentic-research-run', topic: 'Roofs', status: 'completed', depth: 2 },
      { type: 'agentic-research-progress', completedQueries: 4 },
      { type: 'agentic-research-run', status: 'odd' },
    ])
    expect(segments).toHaveLength(1)
    expect(segments[0]).toMatchObject({ topic: 'Roofs', status: 'running', depth: 2, totalQueries: 4 })
  })
})

// r2 has begun but not ended, so it joins the group of r1 and keeps it unsettled.
it('groups reasoning that is not interrupted', () => {
  const grouped = groupReasoningSegments(
    segmentsOf([
      ...reasoningParts('r1', 'a', ''),
      { type: 'reasoning-start', id: 'r2' },
      ...toolRequestParts('c1', 'x', {}),
      ...reasoningParts('r3', 'b', ''),
    ]),
  )
  expect(grouped.map(({ key }) => key)).toEqual(['r1', 'c1', 'r3'])
  expect(grouped[0]).toMatchObject({ settled: false, segments: [{ key: 'r1' }, { key: 'r2' }] })
})

describe('from live to stored', () => {
  // Keys are left out because stored texts get numbered ones, and empty texts because they don't
  // survive storing.
  const shape = (segments: readonly ContentSegment[]) =>
    segments
      .filter((segment) => !('text' in segment) || segment.text)
      .map((segment) => [segment.kind, 'text' in segment && segment.text])

  it.each(CONTENT_PART_FIXTURES.map(({ id, parts }) => [id, parts] as const))(
    '%s keeps its order',
    (_, parts) => {
      // Reasoning is taken out so that the overlay has to bring it back: an overlay is ignored
      // when the parts hold reasoning themselves.
      const stored = toStoredParts(parts).filter(({ type }) => type !== 'reasoning')
      const restored = buildContentTimeline(stored, extractReasoningOverlay(parts))
      expect(shape(restored.segments)).toEqual(shape(buildContentTimeline(parts).segments))
    },
  )

  // The places are 0 for r1 and 1 for r2. If the empty t0 counted, they would be 1 and 2, and each
  // reasoning would land behind its answer.
  it('is not misled by a text that stayed empty', () => {
    const live = buildParts(() => [
      textParts('t0', ''),
      ...[1, 2].flatMap((n) => [reasoningParts(`r${n}`, 'Why', 'So.'), textParts(`t${n}`, `Answer ${n}`)]),
    ])
    const stored = toStoredParts(live).filter(({ type }) => type !== 'reasoning')
    const restored = buildContentTimeline(stored, extractReasoningOverlay(live))
    expect(restored.segments.map(({ key }) => key)).toEqual(['r1', 'text:0', 'r2', 'text:1'])
  })

  // One stored text offers the places 0 and 1. So -3 is raised to 0, 9 is lowered to 1, and 0.5
  // becomes 0 as it isn't an integer; entries sharing a place keep their overlay order.
  it('puts reasoning with an impossible place at the nearest end', () => {
    const parts = [{ type: 'text', text: 'a' }]
    const at = (beforeNonReasoningIndex: number) => ({
      key: String(beforeNonReasoningIndex),
      text: 'x',
      beforeNonReasoningIndex,
    })
    expect(buildContentTimeline(parts, [at(-3), at(9), at(0.5)]).segments.map(({ key }) => key)).toEqual([
      '-3',
      '0.5',
      'text:0',
      '9',
    ])
  })
})

describe('sharing', () => {
  it('gives the same timeline for the same lists, for the four newest overlays', () => {
    const parts = [{ type: 'text', text: 'a' }]
    const overlays = Array.from({ length: 5 }, (_, n) => [
      { key: `r${n}`, text: 'x', beforeNonReasoningIndex: 0 },
    ])
    const first = buildContentTimeline(parts, overlays[0])
    expect(buildContentTimeline(parts, overlays[0])).toBe(first)
    // Overlay 0 is already known and the other four are added, which makes five entries, so the
    // oldest one, overlay 0, drops out.
    for (const overlay of overlays) buildContentTimeline(parts, overlay)
    expect(buildContentTimeline(parts, overlays[4])).toBe(buildContentTimeline(parts, overlays[4]))
    expect(buildContentTimeline(parts, overlays[0])).not.toBe(first)
    // An empty overlay counts as none, so both calls share one entry.
    expect(buildContentTimeline(parts)).toBe(buildContentTimeline(parts, []))
  })

  it('reads a growing stream to the same end as the whole, and changes no earlier timeline', () => {
    // Freezing makes a write to a part or the list throw, so the reader can't change its input
    // unnoticed.
    const parts = Object.freeze(fixture('everything').map((part) => Object.freeze(part)))
    const seen: [unknown, string][] = []
    for (let end = 1; end <= parts.length; end++) {
      const timeline = buildContentTimeline(Object.freeze(parts.slice(0, end)))
      // The JSON is taken at once, so a later read that altered a segment of this timeline would
      // show in the comparison at the end.
      seen.push([timeline, JSON.stringify(timeline)])
    }
    // The clone has a new first part, so it is read from the beginning by another reader.
    expect(seen.at(-1)![0]).toEqual(buildContentTimeline(structuredClone(parts)))
    for (const [timeline, before] of seen) expect(JSON.stringify(timeline)).toBe(before)
  })

  // All three lists start with the same object. The second differs at index 1 and the third is
  // shorter than the one before, so neither may resume the earlier reader.
  it('starts over when the list did not only grow', () => {
    const [start, ...rest] = fixture('brain-save-single')
    const late = makePart('text-delta', { id: 'early', text: 'first' })
    buildContentTimeline([start!, ...rest])
    expect(buildContentTimeline([start!, late, ...rest]).segments[0]!.key).toBe('early')
    expect(buildContentTimeline([start!]).segments).toEqual([])
  })

  it('leaves settled segments as they are while the answer grows', () => {
    const parts = fixture('news-search')
    const [early, later] = [parts.slice(0, -40), parts.slice(0, -20)].map(
      (list) => buildContentTimeline(list).segments,
    )
    // Identity, not equality: an unchanged segment is the same object in both timelines, while the
    // last one was copied before it grew.
    expect(later![0]).toBe(early![0])
    expect(later!.at(-1)).not.toBe(early!.at(-1))
  })
})

it('reads 20,000 new parts well within a flush', () => {
  const parts = Array.from({ length: 20_000 }, (_, n) =>
    makePart('text-delta', { id: `t${n >> 5}`, text: `word${n} ` }),
  )
  const times = Array.from({ length: 15 }, () => {
    // Copied parts give every run a new first object, so none resumes the reader of the run
    // before.
    const fresh = parts.map((part) => ({ ...part }))
    const start = performance.now()
    buildContentTimeline(fresh)
    return performance.now() - start
  })
  // The best run: the others also measure what else the machine does.
  expect(Math.min(...times)).toBeLessThan(8)
})
