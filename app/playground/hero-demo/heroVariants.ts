/*
 * Lists alternative versions of the hero demo, each pairing a presentation with a function that
 * builds its scenario. The first two start from the landing page's script, with translated text;
 * the others are short scripts written here as beats and wrapped by `script`, which supplies the
 * shared cast and models. Nothing is built while the list loads: a caller picks an entry, calls
 * `build` and gets a scenario that goes together with that entry's `presentation`.
 */
import { buildLandingDemoScenario, DEMO_MODELS, demoMember } from './demo/landingScenario'
import {
  DEMO_PRESENTATION,
  type DemoBeat,
  type DemoPresentation,
  type DemoScenario,
  withListAnswers,
} from './demo/scenario'

export interface HeroDemoVariant {
  key: string
  title: string
  thesis: string
  cost: string
  /**
   * Typed by hand and not derived from the beats, so adjust it when a script changes. The times
   * written in the beats of `b` add up to 4.8 of its 14 seconds; the remainder isn't spelled out
   * there.
   */
  seconds: number
  /**
   * Entries that use `DEMO_PRESENTATION`, directly or spread, follow later changes to it.
   * Overrides have to come after the spread to win, as with the two fields that `now` turns off.
   */
  presentation: DemoPresentation
  /**
   * Both arguments are offered to every variant, but the ones made by `script` ignore them: their
   * text stays as written, whatever the language or `asList`.
   */
  build: (translate: (key: string) => string, options: { asList: boolean }) => DemoScenario
}

const ALDER = DEMO_MODELS.alder.name
const BIRCH = DEMO_MODELS.birch.name
/**
 * One object shared by `d` and `e`, so a change affects both.
 */
const TALL = { base: 32, sm: 34, lg: 38, xl: 38 }

/**
 * Returns a builder, not a scenario. Each call makes a new outer object and cast, but `pacing` and
 * `beats` are the same objects every time, so callers should copy them before changing a time, as
 * `sixTimesFaster` does. A beat's `who` has to be one of the three keys in `cast`.
 */
const script = (id: string, pacing: DemoScenario['pacing'], beats: DemoBeat[]) => (): DemoScenario => ({
  id,
  viewer: 'you',
  cast: {
    you: demoMember('you', 'You'),
    olivia: demoMember('olivia', 'Olivia'),
    noah: demoMember('noah', 'Noah'),
  },
  models: DEMO_MODELS,
  pacing,
  beats,
})

export const HERO_DEMO_VARIANTS: HeroDemoVariant[] = [
  {
    key: 'now',
    title: '0 · As it ships today',
    thesis: 'The full script with each speaker in their own typeface, and reasoning as loud as the answer.',
    cost: 'Nothing leads the eye, and the first answer scrolls away before it is read.',
    seconds: 24.5,
    presentation: { ...DEMO_PRESENTATION, unifyFont: false, subdueReasoning: false },
    build: buildLandingDemoScenario,
  },
  {
    key: 'a',
    title: 'A · Container only  — the control',
    thesis:
      'The same words in a calmer window, with time to read each answer. Shows what presentation alone buys.',
    cost: 'It is still long, and still about web servers.',
    seconds: 24.5,
    presentation: DEMO_PRESENTATION,
    build(translate, { asList }) {
      // `id` and `pacing` come after the spread so that they win. The new pacing replaces the
      // landing script's entirely: after this, `readHoldMs` is the only timing set there.
      const scenario = {
        ...buildLandingDemoScenario(translate),
        id: 'a-container',
        pacing: { readHoldMs: 2600 },
      }
      // List answers are applied last, to the scenario that already has its own id and pacing.
      return asList ? withListAnswers(scenario) : scenario
    },
  },
  {
    key: 'b',
    title: 'B · The Brain  — the anchor rewrite',
    thesis:
      'Two models answer from what the team has already saved, so memory is the story and not a feature list.',
    cost: 'The visitor has to infer what a Brain is.',
    seconds: 14,
    presentation: DEMO_PRESENTATION,
    build: script('b-brain', { readHoldMs: 2400 }, [
      { kind: 'typing', who: 'olivia', ms: 900 },
      { kind: 'say', who: 'you', text: 'What did we decide about the launch?', askFrom: ALDER },
      { kind: 'wait', ms: 700 },
      {
        kind: 'answer',
        model: 'alder',
        reasoning: 'The team’s Brain has three notes on this.',
        text: 'From your Brain:\n\n- **Date:** 12 May\n- **Price:** unchanged\n- **Owner:** Noah',
      },
      { kind: 'wait', ms: 600 },
      { kind: 'join', who: 'noah' },
      { kind: 'say', who: 'noah', text: '@Birch 2.5 what could go wrong?', askFrom: BIRCH, typingMs: 1200 },
      { kind: 'wait', ms: 700 },
      {
        kind: 'answer',
        model: 'birch',
        reasoning: 'Comparing the plan with the last launch.',
        text: 'Three risks:\n\n- Store review took a week last time\n- Support is short in May\n- The Persian copy is not final',
      },
      { kind: 'wait', ms: 700 },
      { kind: 'say', who: 'you', text: 'Then we submit on Monday.' },
    ]),
  },
  {
    key: 'c',
    title: 'C · Quiet  — radically shorter',
    thesis:
      'One question, one answer, one colleague, in larger type. It is over before anybody scrolls past.',
    cost: 'Only one model speaks, and there is no reasoning to watch.',
    seconds: 9,
    presentation: {
      ...DEMO_PRESENTATION,
      bodyRem: 0.9375,
      height: { base: 32, sm: 32, lg: 34, xl: 34 },
      restAt: 'bottom',
    },
    build: script('c-quiet', { readHoldMs: 2600, preAnswerMs: 700 }, [
      { kind: 'typing', who: 'olivia', ms: 900 },
      { kind: 'say', who: 'you', text: 'A name for our café’s newsletter?', askFrom: ALDER },
      { kind: 'wait', ms: 700 },
      { kind: 'answer', model: 'alder', text: 'Two that fit:\n\n- **Second Cup**\n- **The Daily Grounds**' },
      { kind: 'say', who: 'olivia', text: 'Second Cup. Done.', typingMs: 1200 },
    ]),
  },
  {
    key: 'd',
    title: 'D · One Frame  — spatial proof',
    thesis: 'Two people and two models are on screen together, so even a screenshot makes the point.',
    cost: 'It needs a taller window and very short answers.',
    seconds: 11,
    presentation: { ...DEMO_PRESENTATION, height: TALL, restAt: 'bottom' },
    build: script('d-one-frame', { readHoldMs: 1200 }, [
      { kind: 'say', who: 'you', text: 'Where should the offsite be?', askFrom: ALDER },
      { kind: 'wait', ms: 900 },
      { kind: 'answer', model: 'alder', text: '- **Shiraz** for gardens\n- **Rasht** for food' },
      {
        kind: 'say',
        who: 'noah',
        text: '@Birch 2.5 which is drier in April?',
        askFrom: BIRCH,
        typingMs: 1200,
      },
      { kind: 'wait', ms: 700 },
      { kind: 'answer', model: 'birch', text: 'Shiraz, by a wide margin.' },
    ]),
  },
  {
    key: 'e',
    title: 'E · Council  — different in kind',
    thesis: 'One question, two opinions. It shows something that a chat with a single model cannot do.',
    cost: 'It is a sketch of a Council: no ranking, no final answer.',
    seconds: 11,
    presentation: { ...DEMO_PRESENTATION, height: TALL },
    build: script('e-council', { readHoldMs: 1400, preAnswerMs: 500 }, [
      { kind: 'say', who: 'you', text: 'Over to the Council: raise prices now, or in spring?' },
      { kind: 'wait', ms: 700 },
      { kind: 'answer', model: 'alder', text: 'Now. Your costs rose in the autumn.' },
      { kind: 'wait', ms: 500 },
      { kind: 'answer', model: 'birch', text: 'In spring, together with the new menu.' },
      { kind: 'say', who: 'noah', text: 'Coffee now, food in spring.', typingMs: 1200 },
    ]),
  },
]
