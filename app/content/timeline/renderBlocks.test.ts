/*
 * Checks how stream parts become rails, texts and attachments, and that the summary reaches
 * matching counts from the raw parts. The block tests run the real pipeline: parts pass through
 * `buildContentTimeline`, then `groupReasoningSegments`, then `buildRenderBlocks`, so a change in
 * one of these stages can show up here. Most results are compared as short outlines of keys, and
 * whole fields are looked at where liveness or duration matters.
 */
import type { StreamPart } from '@api/content'
import { makePart, reasoningParts, textParts, toolCallParts, toolRequestParts } from '@api/fixtures/partKit'
import { describe, expect, it } from 'vitest'
import { groupReasoningSegments } from '../parts/contentSegments'
import { summarizeContentParts } from './contentPartsSummary'
import { buildContentTimeline } from './contentTimeline'
import { buildRenderBlocks, type RenderBlock, type RenderBlockOptions } from './renderBlocks'

const reasoning = (id: string) => reasoningParts(id, id, 'So.')
const search = (id: string, image?: string) =>
  toolCallParts(id, 'webSearch', { query: 'q' }, { results: [{ url: 'https://a.example', image }] })

/**
 * The phase comes from the timeline, so a thinking row depends on the parts themselves. The
 * options are spread last and may override it.
 */
function blocksOf(parts: StreamPart[], options: Partial<RenderBlockOptions> = {}) {
  const { segments, phase } = buildContentTimeline(parts)
  return buildRenderBlocks(groupReasoningSegments(segments), {
    usesAdapterText: false,
    streaming: false,
    phase,
    ...options,
  })
}
/**
 * A rail prints as its block key and item keys, such as `activity:r1(r1,c1)`. An anchor that has
 * no text yet prints as `text-anchor:undefined`.
 */
const outline = (blocks: RenderBlock[]) =>
  blocks.map((block) =>
    block.kind === 'activity'
      ? `${block.key}(${block.items.map(({ key }) => key)})`
      : `${block.kind}:${block.segment?.key}`,
  )

describe('render blocks', () => {
  const parts = [
    reasoning('r1'),
    search('c1'),
    textParts('t1', 'a'),
    search('c2'),
    textParts('t2', 'b'),
  ].flat()

  it('shares a rail between steps, and starts the next after a text', () => {
    expect(outline(blocksOf(parts))).toEqual(['activity:r1(r1,c1)', 'text:t1', 'activity:c2(c2)', 'text:t2'])
  })

  it('leaves the first text to a caller who draws it, even before there is one', () => {
    const usesAdapterText = true
    // Index 1, because the rail of r1 and c1 comes first.
    expect(outline(blocksOf(parts, { usesAdapterText }))[1]).toBe('text-anchor:t1')
    expect(outline(blocksOf([], { usesAdapterText, streaming: true }))).toEqual([
      'activity:thinking(thinking)',
      'text-anchor:undefined',
    ])
  })

  // In the first row the thinking item joins the rail of c1, since that rail is the last block; it
  // does not open one of its own.
  it.each<[string, StreamPart[], boolean, string[]]>([
    ['after a finished call', search('c1'), true, ['activity:c1(c1,thinking)']],
    ['not beside live reasoning', reasoning('r1'), true, ['activity:r1(r1)']],
    ['not once the stream ended', search('c1'), false, ['activity:c1(c1)']],
  ])('shows thinking %s', (_, list, streaming, expected) => {
    expect(outline(blocksOf(list, { streaming }))).toEqual(expected)
  })

  it('tells which reasoning is live and how long it took', () => {
    // Neighbouring reasonings form one group, so the durations add up: 1200 + 800 = 2000 over two
    // steps. The group is live because it is last in a running stream.
    const [first] = blocksOf([reasoning('r1'), reasoning('r2')].flat(), {
      streaming: true,
      segmentDurations: new Map([
        ['r1', 1200],
        ['r2', 800],
      ]),
    })
    expect(first).toMatchObject({ items: [{ live: true, durationMs: 2000, stepCount: 2 }] })
    // The call behind r1 ends its liveness, and without a duration map the time is null, not 0.
    // The empty object demands a third item, the thinking row, without checking its fields.
    expect(blocksOf([reasoning('r1'), search('c1')].flat(), { streaming: true })[0]).toMatchObject({
      items: [{ live: false, durationMs: null }, { state: 'done' }, {}],
    })
  })
})

describe('summary', () => {
  it('counts what the blocks will show', () => {
    const receipt = { status: 'completed', brainId: 'b', brainName: 'B', saved: 2, conflicts: 0 }
    const parts = [
      reasoning('r1'),
      makePart('reasoning-end', { id: 'blank' }),
      reasoning('r2'),
      textParts('t1', 'a'),
      search('c1', 'https://a.example/i.png'),
      toolCallParts('c2', 'save_to_brain', {}, receipt),
      makePart('file', { data: 'https://a.example/f.csv' }),
      textParts('t2', 'b'),
    ].flat()
    // The blank reasoning does not split r1 from r2, so they count once. The saved receipt is
    // counted apart from the tools, which leaves c1 as the one tool.
    expect(summarizeContentParts(parts, false)).toEqual({
      reasoningCount: 1,
      toolCount: 1,
      textBreakCount: 1,
      attachmentCount: 1,
      councilStepCount: 0,
      researchStepCount: 0,
      brainReceiptCount: 1,
      hasImageStrip: true,
      showsThinking: false,
    })
    // The same parts show no image strip while the stream is still running.
    expect(summarizeContentParts(parts, true).hasImageStrip).toBe(false)
  })

  it('expects a thinking row before anything arrived', () => {
    expect(summarizeContentParts(undefined, true).showsThinking).toBe(true)
    expect(summarizeContentParts(undefined, false).showsThinking).toBe(false)
    // A requested call already gives the person something to watch, so no thinking row is expected
    // beside it.
    expect(summarizeContentParts(toolRequestParts('c1', 'x', {}), true).showsThinking).toBe(false)
  })
})
