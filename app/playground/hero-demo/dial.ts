/*
 * Compares a presentation with the shipped one and prints the differences as lines of code.
 * `diffPresentation` walks the knobs, keeps the fields whose values differ and writes both sides
 * as literals; `presentationPatchText` then puts the new sides under a header. The presets are
 * complete presentations to compare, and `sixTimesFaster` separately shortens the timing of a
 * scenario.
 */
import { DEMO_PRESENTATION, type DemoBeat, type DemoPresentation, type DemoScenario } from './demo/scenario'
import { HERO_LAB_KNOB_GROUPS } from './dialKnobs'

export interface PresentationChange {
  key: string
  from: string
  to: string
}

/**
 * `bodyRem`, `subdueReasoning` and `unifyFont` aren't pinned here, so they move with
 * `DEMO_PRESENTATION`.
 */
export const HERO_DEMO_BEFORE: DemoPresentation = {
  ...DEMO_PRESENTATION,
  reasoningWindowRem: 10.5,
  composer: 'expanded',
  height: { base: 26, sm: 30, lg: 34, xl: 36 },
  restAt: 'bottom',
  edgeFadePx: 0,
  scrollbar: 'visible',
  seedFirstFrame: false,
  follow: 'jump',
  gutterPx: { base: 8, lg: 16 },
  rowGapPx: 12,
  streamCaret: false,
  animateReasoningFold: false,
  autoReplayMs: 0,
  composerGhostType: false,
}

/**
 * The first two values are the shared objects themselves, not copies: changing one in place would
 * change the baseline too.
 */
export const HERO_LAB_PRESETS: { key: string; label: string; blurb: string; value: DemoPresentation }[] = [
  {
    key: 'ships',
    label: 'As it ships',
    blurb: 'DEMO_PRESENTATION — live on the landing page now.',
    value: DEMO_PRESENTATION,
  },
  {
    key: 'before',
    label: 'Before',
    blurb: 'The window the hero had until 2026-08-11.',
    value: HERO_DEMO_BEFORE,
  },
  {
    key: 'conservative',
    label: 'Conservative',
    blurb: 'The subset that invents nothing — no caret, no loop, no ghost typing.',
    value: {
      ...HERO_DEMO_BEFORE,
      composer: 'slim',
      reasoningWindowRem: 5,
      restAt: 'answer',
      height: { base: 30, sm: 30, lg: 34, xl: 36 },
      edgeFadePx: 24,
      scrollbar: 'hidden',
      seedFirstFrame: true,
      follow: 'damped',
    },
  },
]

const FAST_PACING = {
  leadInMs: 80,
  preAnswerMs: 120,
  foldMs: 60,
  textChunkWords: 6,
  textChunkMs: 16,
  reasoningChunkWords: 4,
  reasoningChunkMs: 16,
  endHoldMs: 120,
}

/**
 * Compares by content, so a clone is equal. Key order counts: `{ base: 8, lg: 16 }` differs from
 * `{ lg: 16, base: 8 }`.
 */
export const sameValue = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/**
 * Sees only fields that have a knob, and lists them in knob order.
 */
export function diffPresentation(dial: DemoPresentation): PresentationChange[] {
  return HERO_LAB_KNOB_GROUPS.flatMap(({ knobs }) => knobs)
    .filter(({ key }) => !sameValue(dial[key], DEMO_PRESENTATION[key]))
    .map(({ key }) => ({ key, from: literalOf(DEMO_PRESENTATION[key]), to: literalOf(dial[key]) }))
}

export function presentationPatchText(changes: PresentationChange[]): string {
  if (!changes.length) return '// No change — this is what ships today.'
  return [
    '// app/playground/hero-demo/demo/scenario.ts → DEMO_PRESENTATION',
    ...changes.map(({ key, to }) => `${key}: ${to},`),
  ].join('\n')
}

export function sixTimesFaster(scenario: DemoScenario): DemoScenario {
  const shorten = (ms: number) => Math.round(ms / 6)
  const beats = scenario.beats.map((beat): DemoBeat => {
    // 900 ms becomes 150, and 700 becomes 117 after rounding. Beats without a time are passed on
    // as they are, and the input is never modified.
    if ('ms' in beat) return { ...beat, ms: shorten(beat.ms) }
    return beat.kind === 'say' && beat.typingMs ? { ...beat, typingMs: shorten(beat.typingMs) } : beat
  })
  // The pacing is replaced whole, not divided, so a `readHoldMs` of the scenario is dropped.
  return { ...scenario, beats, pacing: FAST_PACING }
}

function literalOf(value: unknown): string {
  if (typeof value === 'string') return `'${value}'`
  // `null` is also of type object, and has to leave here before `Object.entries` would throw on
  // it.
  if (typeof value !== 'object' || !value) return String(value)
  const fields = Object.entries(value).map(([key, field]) => `${key}: ${literalOf(field)}`)
  return `{ ${fields.join(', ')} }`
}
