import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { makePart, reasoningParts } from '@api/fixtures/partKit'
import { expect, it } from 'vitest'
import { buildContentTimeline } from '../timeline/contentTimeline'
import { plainLine, rankingBarWidth } from './councilTexts'
import { councilBlocks, researchBlocks } from './deliberationBlocks'
import { sourceMonogram } from './sourceMonogram'

const outline = (blocks: { kind: string; key: string }[]) =>
  blocks.map(({ kind, key }) => (kind === 'card' ? key.split(':')[0] : key))

it('heads answers and evaluations once, and starts a new rail after a card', () => {
  const answer = (label: string) => makePart('council-response', { label, text: 'a' })
  const { segments } = buildContentTimeline([
    ...reasoningParts('r1', 'a', 'b'),
    answer('A'),
    answer('B'),
    ...reasoningParts('r2', 'a', 'b'),
    answer('C'),
    makePart('council-evaluation', { modelName: 'm' }),
    makePart('agentic-research-query', { query: 'q' }),
  ])
  expect(outline(councilBlocks(segments, true))).toEqual([
    'activity:r1',
    'council-stage-responses',
    'council-response',
    'council-response',
    'activity:r2',
    'council-response',
    'council-stage-evaluations',
    'council-evaluation',
  ])
})

it('lists a research run in the order in which it went', () => {
  const { parts } = CONTENT_PART_FIXTURES.find(({ id }) => id === 'research')!
  expect(outline(researchBlocks(buildContentTimeline(parts).segments, false))).toEqual(
    ['query', 'query', 'source', 'learning', 'source', 'query', 'source', 'learning'].map(
      (kind) => `research-${kind}`,
    ),
  )
})

it('previews an answer without its marks and code', () => {
  expect(plainLine('# One\n\n```js\nconst a = 1\n```\n- *two* on one-page\n-5 °C')).toBe(
    'One two on one-page -5 °C',
  )
})

it('shortens the bars place by place', () => {
  expect([0, 1, 2, 3, 4, 5].map(rankingBarWidth)).toEqual([100, 72, 52, 38, 28, 28])
})

it.each([
  ['a', 'A', 340],
  ['', '?', 61],
])('gives the site %j its letter and hue', (host, letter, hue) => {
  expect(sourceMonogram(host)).toEqual({ letter, hue })
})
