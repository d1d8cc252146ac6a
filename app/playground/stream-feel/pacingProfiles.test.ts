/*
 * Checks the pacing arithmetic against the shipped profile with a few values changed, then checks
 * that extreme settings still reveal text. The expected numbers depend on that profile, so
 * retuning it means working them out again.
 */
import { expect, it } from 'vitest'
import { TRANSCRIPT_SMOOTH_STREAMING as SHIPPED } from '@/content/markdown/markdownProfile'
import { charactersDue } from '@/content/markdown/pacing'
import { analyzePacing, collectPacingWarnings, optionsInForce, STREAM_FEEL_PROFILES } from './pacingProfiles'

// The first row implies a target latency of 550 ms, as 260 × 0.55 = 143. With the ceiling at 200
// the backlog is 200 × 0.55 = 110. A ceiling of 100 gives 66, not 55, because it is raised to the
// floor of 120.
it.each([
  [{}, 260, { backlog: 143, tailMs: 975 }, []],
  [{}, 120, { tailMs: 550 }, ['drains to nothing']],
  [{ maxCharsPerSecond: 200 }, 260, { backlog: 110 }, ['backlog grows']],
  [{ maxCharsPerSecond: 100 }, 260, { backlog: 66 }, ['backlog grows', 'raises the ceiling']],
  [{ maxCharsPerSecond: 100, minCharsPerSecond: 300 }, 260, {}, ['drains to nothing', 'raises the ceiling']],
  [
    { maxCharsPerCommit: 0, minCharsPerSecond: 0 },
    260,
    { tailMs: 3608 },
    [': minCharsPerSecond, maxCharsPerCommit.'],
  ],
  [{ catchUpThreshold: 0 }, 260, {}, ['emergency path']],
])('analyses %o at %i characters a second', (changes, rate, analysis, warnings) => {
  const options = { ...SHIPPED, ...changes }
  expect(analyzePacing(options, rate)).toMatchObject(analysis)
  // The warnings must match in number and order, while each needs to contain only the quoted
  // words.
  expect(collectPacingWarnings(options, rate)).toEqual(
    warnings.map((words) => expect.stringContaining(words)),
  )
})

it.each([
  STREAM_FEEL_PROFILES.raw.streamOptions,
  { maxCharsPerCommit: 0, maxCharsPerSecond: 0, minCharsPerSecond: 0, targetLatencyMs: 0 },
])('keeps the reveal moving under %o', (options) => {
  expect(charactersDue(50, 16, optionsInForce(options))).toBeGreaterThan(0)
})
