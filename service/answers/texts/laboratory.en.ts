/*
 * Holds the English sample texts for runs with several responses, a verdict and a research report,
 * typed against the Persian ones. `opinions` and `judgements` belong together by position: the
 * third judgement praises the hidden assumption that the third opinion points out, so reorder them
 * together.
 */
import type * as fa from './laboratory.fa'

export const texts: typeof fa.texts = {
  // The index counts from 0 and must stay below 8: 0 gives "Response A", 7 gives "Response H".
  label: (index) => `Response ${'ABCDEFGH'[index]}`,
  opinions: [
    (prompt) =>
      `> ${prompt}\n\nI would start with the simplest way: try it small, for a week, with one clear measure. (Sample answer)`,
    () =>
      'Before the solution, ask who pays for a mistake. If it can be undone, decide fast; if not, slowly. (Sample answer)',
    () =>
      'Both views share an assumption that nobody has tested. Test that first, then choose. (Sample answer)',
  ],
  judgements: [
    {
      strengths: 'Practical and clear; one could begin today.',
      weaknesses: 'Leaves later consequences aside.',
    },
    { strengths: 'Sorts the risks well.', weaknesses: 'Does not name the next step.' },
    { strengths: 'Found the hidden assumption.', weaknesses: 'Too short to convince.' },
  ],
  verdict: (prompt) => `**The council’s verdict** on "${prompt}":

1. Test the shared assumption within a day.
2. If it holds, run it small for a week.
3. Write down now what would make you stop.

This sample verdict was written in advance; no model stands behind it.`,
  // Joining an empty list gives an empty string, which is why `||` and not `??` leads to "none".
  received: ({ webSearch, files }) =>
    `> Web search: ${webSearch ? 'on' : 'off'} · Files: ${files.join(', ') || 'none'}`,
  angles: [
    'background and terms',
    'recent figures',
    'what critics say',
    'cases that worked',
    'common mistakes',
    'cost and time',
  ],
  sourceTitle: (angle) => `A short review: ${angle}`,
  snippet: 'This sample source is invented; it only shows where a real result would stand.',
  learning: (angle) => `From "${angle}" it follows that the setting matters more than the tool.`,
  followUp: (angle) => `Is "${angle}" the same in small teams?`,
  // The prompt becomes the heading, so a line break in it would push the rest into the body.
  report: (prompt, queries) => `# ${prompt}

This sample report was written after ${queries} invented searches.

## Findings
- The setting matters more than the tool.
- Cases that worked began small.
- Critics mind the speed more than the aim.

## Recommendation
One small test with an end date, then decide.`,
}
