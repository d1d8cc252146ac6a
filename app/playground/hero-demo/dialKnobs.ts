/*
 * Describes the choices for each field of the demo's presentation as plain data: a key, texts that
 * explain the choice, and the values on offer. The types tie each value to the field that its key
 * names, so a wrong pairing fails to compile. `diffPresentation` flattens the groups and reads
 * just the keys, which makes this list decide what a patch can contain. The grouping, titles and
 * blurbs have no effect on that result.
 */
import type { DemoPresentation } from './demo/scenario'

/**
 * Generic over one key, so that `key` and the values in `options` are bound to the same field. Use
 * it through `Knob`; with the whole union of keys as its parameter, that bond would be lost.
 */
interface KnobOf<Key extends keyof DemoPresentation> {
  /**
   * Serves as the index into both presentations being compared and as the name at the start of a
   * patch line, so it has to be the field's exact name. The label can be reworded freely.
   */
  key: Key
  label: string
  why: string
  /**
   * A price that comes with the choice, such as the row gap being paid once for every row. Knobs
   * like `scrollbar` leave it out, so readers have to expect `undefined`.
   */
  cost?: string
  /**
   * Each tuple is a label, the value and an optional hint. A value is the whole field, so for
   * `gutterPx` the option `8 / 16` sets `base` to 8 and `lg` to 16 together. Write the keys of
   * such objects in the same order as in `DEMO_PRESENTATION`, because `sameValue` compares their
   * JSON text and would report a reordered object as a change. A presentation may also hold a
   * value that is not offered here.
   */
  options: [label: string, value: DemoPresentation[Key], hint?: string][]
}

/**
 * Builds one `KnobOf` for each field and then joins them into a union. With `key: 'follow'`, the
 * options accept just the values of `follow`; a plain `KnobOf<keyof DemoPresentation>` would also
 * let a number meant for `rowGapPx` through. The union cannot tell whether a field was forgotten
 * or listed twice, as an array of knobs is valid either way. The test in `dial.test.ts` checks
 * that, so a new field of the presentation needs a knob here before the test passes.
 */
export type Knob = { [Key in keyof DemoPresentation]: KnobOf<Key> }[keyof DemoPresentation]

/** Every field of the presentation once, in the order of the patch's lines. */
export const HERO_LAB_KNOB_GROUPS: { title: string; blurb: string; knobs: Knob[] }[] = [
  {
    title: 'The edges',
    blurb: 'Where the transcript meets the window.',
    knobs: [
      {
        key: 'edgeFadePx',
        label: 'Edge fade',
        why: 'A line cut in half looks like a fault; a fade says that there is more.',
        options: [
          ['Hard crop', 0],
          ['16px', 16],
          ['24px', 24, 'About one line.'],
          ['40px', 40, 'Dims text that is still being read.'],
        ],
      },
      {
        key: 'scrollbar',
        label: 'Scrollbar',
        why: 'A shrinking thumb draws the eye from the text.',
        options: [
          ['Always', 'visible'],
          ['On hover', 'hover', 'Its gutter stays, so nothing reflows.'],
          ['Never', 'hidden', 'Only the fade tells of more.'],
        ],
      },
      {
        key: 'seedFirstFrame',
        label: 'First frame',
        why: 'What a visitor sees before the first run starts.',
        options: [
          ['Empty window', false],
          ['Still placeholder', true, 'Plain markup that needs no chat code.'],
        ],
      },
    ],
  },
  {
    title: 'Motion',
    blurb: 'What moves while an answer arrives.',
    knobs: [
      {
        key: 'follow',
        label: 'Following the tail',
        why: 'Every new line moves the transcript.',
        options: [
          ['Jump', 'jump'],
          ['Damped', 'damped', 'Covers 22 % of the distance in each frame.'],
        ],
      },
      {
        key: 'streamCaret',
        label: 'Streaming caret',
        why: 'Marks where the next word lands.',
        options: [
          ['None', false],
          ['Caret', true],
        ],
      },
      {
        key: 'animateReasoningFold',
        label: 'Reasoning fold',
        why: 'The reasoning closes just as the answer begins.',
        cost: 'A quarter of a second of layout work.',
        options: [
          ['Snap', false],
          ['Ease', true],
        ],
      },
    ],
  },
  {
    title: 'The composer',
    blurb: 'A prop that takes height from the story.',
    knobs: [
      {
        key: 'composer',
        label: 'Density',
        why: 'Its height comes out of the transcript.',
        options: [
          ['Expanded', 'expanded', 'Shows the tools.'],
          ['Slim', 'slim', 'Gives two lines back.'],
        ],
      },
      {
        key: 'composerGhostType',
        label: 'Ghost typing',
        why: 'Shows which turns are the visitor’s own.',
        cost: 'Up to two seconds for each of those turns.',
        options: [
          ['Static placeholder', false],
          ['Type, then send', true],
        ],
      },
    ],
  },
  {
    title: 'Type & measure',
    blurb: 'How the rows read in a narrow column.',
    knobs: [
      {
        key: 'gutterPx',
        label: 'Gutter',
        why: 'Space beside each row, below and from the large breakpoint.',
        options: [
          ['8 / 16', { base: 8, lg: 16 }, 'Bubbles nearly touch the frame.'],
          ['16 / 20', { base: 16, lg: 20 }],
          ['20 / 24', { base: 20, lg: 24 }, 'More lines wrap.'],
        ],
      },
      {
        key: 'rowGapPx',
        label: 'Row rhythm',
        why: 'Space tells the speakers apart.',
        cost: 'Each step is paid once for every row.',
        options: [
          ['12px', 12, 'Turns run together.'],
          ['24px', 24],
          ['32px', 32, 'Each turn stands alone.'],
          ['40px', 40, 'Fewer turns fit.'],
        ],
      },
      {
        key: 'bodyRem',
        label: 'Body size',
        why: 'Legibility against how much fits.',
        options: [
          ['0.8125', 0.8125, '13px: as small as the reasoning.'],
          ['0.875', 0.875, '14px: the interface’s size.'],
          ['0.9375', 0.9375, '15px: close to the real chat.'],
        ],
      },
      {
        key: 'reasoningWindowRem',
        label: 'Reasoning window',
        why: 'The most height that streaming reasoning may take.',
        options: [
          ['10.5rem', 10.5, 'As in the product.'],
          ['7rem', 7],
          ['5rem', 5, 'Four lines.'],
        ],
      },
      {
        key: 'subdueReasoning',
        label: 'Reasoning weight',
        why: 'Reasoning should not compete with the answer.',
        options: [
          ['Answer weight', false],
          ['Subdued', true],
        ],
      },
      {
        key: 'unifyFont',
        label: 'Font contract',
        why: 'Bubbles otherwise use the chat font chosen in settings.',
        options: [
          ['Two typefaces', false],
          ['One', true],
        ],
      },
    ],
  },
  {
    title: 'The box, and the ending',
    blurb: 'Most visitors see only the last frame.',
    knobs: [
      {
        key: 'height',
        label: 'Window height',
        why: 'In rem, for base, sm, lg and xl.',
        options: [
          ['26 / 30 / 34 / 36', { base: 26, sm: 30, lg: 34, xl: 36 }, 'Cramped on phones.'],
          ['30 / 30 / 34 / 36', { base: 30, sm: 30, lg: 34, xl: 36 }, 'One answer fits on a phone.'],
          ['32 / 34 / 38 / 38', { base: 32, sm: 34, lg: 38, xl: 38 }, 'Pushes the page further down.'],
        ],
      },
      {
        key: 'restAt',
        label: 'Resting frame',
        why: 'Where a finished run stays.',
        options: [
          ['Wherever it lands', 'bottom'],
          ['Top of the last answer', 'answer'],
        ],
      },
      {
        key: 'autoReplayMs',
        label: 'Auto-replay',
        why: 'Whoever comes late sees it move.',
        cost: 'It takes the text from somebody who is reading.',
        options: [
          ['Never', 0],
          ['After 8s', 8000],
          ['After 15s', 15000, 'Time to read the last answer.'],
        ],
      },
    ],
  },
]
