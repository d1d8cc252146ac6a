/*
 * Scripts the landing page's conversation as data: two models, a cast of three and the beats in
 * playing order. Names and messages are translated while the scenario is built, so another
 * language needs a new one.
 */
import type { DemoScenario } from './scenario'

/**
 * An answer refers to a model by its key here, `alder`, but `askFrom` takes its `name`, `alder-4`.
 * Both are plain strings, so the compiler does not notice a mix-up.
 */
export const DEMO_MODELS = {
  alder: { name: 'alder-4', displayName: 'Alder 4', company: 'Halden Labs' },
  birch: { name: 'birch-2.5', displayName: 'Birch 2.5', company: 'Ostrava AI' },
}

/**
 * `demoMember('noah')` gives the id `ombrix-demo-noah` and the name `noah`; `createDemoRows` uses
 * this short form for people outside the cast.
 */
export const demoMember = (key: string, name = key) => ({ id: `ombrix-demo-${key}`, name })

/** The visitor asks one model, two colleagues join, and one of them asks another. */
export function buildLandingDemoScenario(translate: (key: string) => string): DemoScenario {
  const text = (name: string) => translate(`landing.live-demo.${name}`)
  return {
    id: 'landing',
    viewer: 'you',
    cast: {
      you: demoMember('you', text('you')),
      olivia: demoMember('olivia', text('olivia-name')),
      noah: demoMember('noah', text('noah-name')),
    },
    models: DEMO_MODELS,
    beats: [
      { kind: 'say', who: 'you', text: text('msg-your-question'), askFrom: DEMO_MODELS.alder.name },
      { kind: 'wait', ms: 700 },
      { kind: 'answer', model: 'alder', reasoning: text('ai-thinking-ssr'), text: text('ai-answer-ssr') },
      { kind: 'wait', ms: 800 },
      { kind: 'join', who: 'olivia' },
      { kind: 'wait', ms: 700 },
      { kind: 'say', who: 'olivia', text: text('msg-olivia-comment'), typingMs: 1600 },
      { kind: 'wait', ms: 900 },
      { kind: 'join', who: 'noah' },
      { kind: 'wait', ms: 600 },
      {
        kind: 'say',
        who: 'noah',
        text: text('msg-noah-question'),
        askFrom: DEMO_MODELS.birch.name,
        typingMs: 1500,
      },
      { kind: 'wait', ms: 700 },
      {
        kind: 'answer',
        model: 'birch',
        reasoning: text('ai-thinking-caching'),
        text: text('ai-answer-caching'),
      },
      { kind: 'wait', ms: 900 },
      { kind: 'say', who: 'you', text: text('msg-your-reaction') },
    ],
  }
}
