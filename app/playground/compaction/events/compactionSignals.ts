export type CompactionSignal = 'tail' | 'floating' | 'composer' | 'header' | 'rail'
export type CompactionResolve = 'sweep' | 'settle' | 'wash'

export const COMPACTION_SIGNALS: { signal: CompactionSignal; title: string; blurb: string }[] = [
  {
    signal: 'tail',
    title: 'A · Tail event row',
    blurb: 'A row after the last message, like a presence note. It scrolls away with the transcript.',
  },
  {
    signal: 'floating',
    title: 'B · Floating pill',
    blurb:
      'Above the composer, wherever the reader has scrolled to. While the work runs, this is production’s own pill.',
  },
  {
    signal: 'composer',
    title: 'C · Composer status strip',
    blurb: 'It says what happens where the next message is written, at the cost of a line of height.',
  },
  {
    signal: 'header',
    title: 'D · Header chip',
    blurb: 'A state of the conversation, beside its title. Never in the way, and easy to miss.',
  },
  {
    signal: 'rail',
    title: 'E · Rail shimmer (companion layer)',
    blurb: 'No words: the index ticks pulse one after another. It only works beside another signal.',
  },
]

export const COMPACTION_RESOLVES: { resolve: CompactionResolve; title: string; blurb: string }[] = [
  {
    resolve: 'sweep',
    title: '1 · Draw-up sweep',
    blurb:
      'The edge draws upward from the seam, the rules grow out of the chip, and the ticks turn from the bottom up.',
  },
  {
    resolve: 'settle',
    title: '2 · Soft settle',
    blurb: 'Edge and seam fade in together, the chip pulses once, and all ticks turn at once.',
  },
  {
    resolve: 'wash',
    title: '3 · Rose wash',
    blurb: 'The sweep, plus a translucent tide that travels up the covered region and dissolves.',
  },
]
