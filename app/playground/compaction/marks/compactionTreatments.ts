/*
 * Lists the designs for marking messages that a compaction has covered, as variant keys with a
 * title and the case for and against each. It is plain data without behaviour.
 */
import type { Design } from '../../frame/design'

/**
 * 'plain' is the one variant without an entry in the list below, so code that needs the whole
 * union cannot derive it from there.
 */
export type CompactionVariant = 'plain' | 'badge' | 'tint' | 'rail' | 'fade' | 'capsule' | 'hatch' | 'dashed'

/**
 * G describes itself as "Like C", so the letters are references as well as an order. Moving an
 * entry means updating that blurb too.
 */
export const COMPACTION_TREATMENTS: Design<CompactionVariant>[] = [
  {
    variant: 'badge',
    title: 'A · Archive badge per message',
    blurb:
      'Every message says so itself, wherever the reader lands. Unambiguous, and noisy in a long history.',
  },
  {
    variant: 'tint',
    title: 'B · Rose wash over the section',
    blurb:
      'One calm panel that fades towards the seam. It needs a region, which a virtual list does not have.',
  },
  {
    variant: 'rail',
    title: 'C · Continuous edge line',
    blurb: 'A line on the end edge gathers strength as it runs into the seam. The messages stay untouched.',
  },
  {
    variant: 'fade',
    title: 'D · Dimmed into memory',
    blurb:
      'The messages step back until they are hovered. Intuitive, but harder to read, and touch has no hover.',
  },
  {
    variant: 'capsule',
    title: 'E · Enclosed capsule',
    blurb: 'The region becomes one object with a count. Its header is far away when the history is long.',
  },
  {
    variant: 'hatch',
    title: 'F · Diagonal hatch',
    blurb:
      'The texture of a closed-off area, recognisable at any scroll position. It competes with the chat pattern.',
  },
  {
    variant: 'dashed',
    title: 'G · Dashed edge line',
    blurb:
      'Like C at an even weight, so that each row can draw its own piece. This is the edge that production renders.',
  },
]
