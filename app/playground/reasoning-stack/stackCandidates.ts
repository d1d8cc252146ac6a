/*
 * Lists the four competing layouts for a long run of reasoning steps, pairing a title and a short
 * text on the trade-offs with the Vue component that draws it.
 */
import VariantMerged from './variants/VariantMerged.vue'
import VariantTicker from './variants/VariantTicker.vue'
import VariantTimeline from './variants/VariantTimeline.vue'
import VariantTrail from './variants/VariantTrail.vue'

/**
 * The fixture's fifteen thoughts are split by two tool calls into groups of 4, 10 and 1, which
 * matches the three rows instead of fifteen in the first blurb. The letters in the titles follow
 * the array order, so reordering the entries means relettering them.
 */
export const REASONING_STACK_CANDIDATES = [
  {
    title: 'A · Merge — one block per group',
    blurb:
      'One shimmering header over a window that follows the newest words. When a call closes the group it folds to one row with the summed duration, and the step titles live on in bold inside. Three rows instead of fifteen, for a grouping pass and no new vocabulary.',
    component: VariantMerged,
  },
  {
    title: 'B · Timeline — each group is steps on a rail',
    blurb:
      'One header per group owns the duration and the step count. Inside, each thought is a row on a rail that unfolds on a click, so the list reads as a table of contents.',
    component: VariantTimeline,
  },
  {
    title: 'C · Ticker — one line per group, rewriting itself',
    blurb:
      'While the group streams, one line swaps through the step titles and counts them, so it never grows. It settles into the duration row, and gives up the bodies in mid-stream.',
    component: VariantTicker,
  },
  {
    title: 'D · Trail — step chips per group',
    blurb:
      'A header and a wrapped trail of chips, one per step. The live one shimmers at the end; a click unfolds a step below. It suits many short titles, and costs lines on narrow screens.',
    component: VariantTrail,
  },
]
