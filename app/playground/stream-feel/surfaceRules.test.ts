/*
 * Pins the boundary values of the follow rule and of the summary of samples.
 */
import { expect, it } from 'vitest'
import { followsAfterScroll, summarizeBehind } from './surfaceRules'

// Each case starts from top 500 and range 500. A rise of 3 pixels lets go and one of 2 does not;
// 70 pixels from the end resumes and 71 does not.
it.each([
  ['scrolling up lets go', true, { top: 497, range: 500 }, false],
  ['a tremor does not', true, { top: 498, range: 500 }, true],
  ['nor does a shrinking document', true, { top: 400, range: 400 }, true],
  ['scrolling down near the end resumes', false, { top: 530, range: 600 }, true],
  ['further from it does not', false, { top: 529, range: 600 }, false],
])('%s', (_name, follows, now, expected) => {
  expect(followsAfterScroll(follows, { top: 500, range: 500 }, now)).toBe(expected)
})

it.each([
  [[], { p50: 0, p90: 0, percent: 0 }],
  [[30, 0, 2, 9.6], { p50: 10, p90: 30, percent: 50 }],
])('sums up the samples %j', (samples, summary) => {
  expect(summarizeBehind(samples)).toEqual(summary)
})
