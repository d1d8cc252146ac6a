/*
 * Lists the designs for announcing a running compaction and, separately, for revealing its result,
 * each as a variant key with the text that describes it. The two lists are independent data, so a
 * signal can be paired with a resolve freely.
 */
import type { Design } from '../../frame/design'

export type CompactionSignal = 'tail' | 'floating' | 'composer' | 'header' | 'rail'
export type CompactionResolve = 'sweep' | 'settle' | 'wash'

/**
 * The array type does not demand an entry per union member: a signal added to the type alone still
 * compiles. Letters are typed into the titles, so reordering means relettering.
 */
export const COMPACTION_SIGNALS: Design<CompactionSignal>[] = [
  {
    variant: 'tail',
    title: 'A · Tail event row',
    blurb: 'A row after the last message, like a presence note. It scrolls away with the transcript.',
  },
  {
    variant: 'floating',
    title: 'B · Floating pill',
    blurb:
      'Above the composer, wherever the reader has scrolled to. While the work runs, this is production’s own pill.',
  },
  {
    variant: 'composer',
    title: 'C · Composer status strip',
    blurb: 'It says what happens where the next message is written, at the cost of a line of height.',
  },
  {
    variant: 'header',
    title: 'D · Header chip',
    blurb: 'A state of the conversation, beside its title. Never in the way, and easy to miss.',
  },
  {
    variant: 'rail',
    title: 'E · Rail shimmer (companion layer)',
    blurb: 'No words: the index ticks pulse one after another. It only works beside another signal.',
  },
]

/**
 * The third blurb describes itself through the first, so a change to the sweep's wording affects
 * both.
 */
export const COMPACTION_RESOLVES: Design<CompactionResolve>[] = [
  {
    variant: 'sweep',
    title: '1 · Draw-up sweep',
    blurb:
      'The edge draws upward from the seam, the rules grow out of the chip, and the ticks turn from the bottom up.',
  },
  {
    variant: 'settle',
    title: '2 · Soft settle',
    blurb: 'Edge and seam fade in together, the chip pulses once, and all ticks turn at once.',
  },
  {
    variant: 'wash',
    title: '3 · Rose wash',
    blurb: 'The sweep, plus a translucent tide that travels up the covered region and dissolves.',
  },
]
