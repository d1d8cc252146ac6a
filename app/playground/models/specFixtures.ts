/*
 * Builds model spec examples by sending hand-written fixtures through the option format:
 * fixtureOptions serialises the values and parseModelSpecs reads them back. The fixtures range
 * from a full set of metrics to no options at all and malformed JSON. SPEC_CASES is computed once
 * at module load and keeps the caption and name next to the parsed result.
 */
import { parseModelSpecs } from '@/models/specs/modelSpecs'
import { fixtureOptions } from './fixtureOptions'

interface SpecFixture {
  caption: string
  name: string
  cutoff?: string
  status?: string
  /** A string stands for the whole option's raw value. */
  metrics?: object[] | string
}

/**
 * Lower is better just for seconds; an absent unit counts as higher is better. An undefined unit
 * also vanishes when the option is turned into JSON, so metric('coding-index', 63) is stored with
 * no unit field.
 */
const metric = (key: string, value: number, unit?: string) => ({
  key,
  value,
  unit,
  higherIsBetter: unit !== 'seconds',
})
/**
 * Turns { coding: 33 } into one metric with the key coding-index, the value 33 and the unit
 * percent.
 */
const indices = (values: Record<string, number>) =>
  Object.entries(values).map(([name, value]) => metric(`${name}-index`, value, 'percent'))

const FIXTURES: SpecFixture[] = [
  {
    caption: 'Full (claude-sonnet-5 shape) — active, cutoff, 4 indices',
    name: 'claude-sonnet-5',
    cutoff: '2026-01-01',
    status: 'active',
    metrics: indices({ intelligence: 53, coding: 71, math: 88, reasoning: 64 }),
  },
  {
    caption: 'Deprecated — amber badge, 2 indices',
    name: 'legacy-pro',
    cutoff: '2024-04-15',
    status: 'deprecated',
    metrics: indices({ intelligence: 40, coding: 33 }),
  },
  {
    caption: 'Beta — blue badge, single index',
    name: 'nova-beta',
    cutoff: '2026-06-01',
    status: 'beta',
    metrics: indices({ intelligence: 61 }),
  },
  {
    caption: 'Mixed units — an arc for percent; speed and latency stay out of the strip',
    name: 'mixed-units',
    cutoff: '2026-02-01',
    metrics: [
      ...indices({ intelligence: 68 }),
      metric('output-speed', 137, 'tokens-per-second'),
      metric('latency', 0.42, 'seconds'),
    ],
  },
  {
    caption: 'Other units only (points, Elo, tokens per second) — nothing renders',
    name: 'units-showcase',
    metrics: [
      metric('benchmark-points', 1240, 'points'),
      metric('arena-elo', 1287, 'elo'),
      metric('output-speed', 12400, 'tokens-per-second'),
    ],
  },
  {
    caption: 'No unit tag (like Gemini 3.5 flash) — arcs still fill',
    name: 'unitless',
    cutoff: '2026-03-01',
    metrics: [metric('intelligence-index', 50), metric('coding-index', 63)],
  },
  {
    caption: 'Unknown status “sunset” — neutral badge; a non-percent unit is a raw stat',
    name: 'edge-model',
    status: 'sunset',
    metrics: [...indices({ intelligence: 58 }), metric('speed-index', 137, 'tokens-per-second')],
  },
  {
    caption: 'No intelligence-index — the coding arc stands alone',
    name: 'coder-x',
    cutoff: '2025-11-01',
    metrics: indices({ coding: 79, math: 52 }),
  },
  {
    caption: 'Many indices (8) — other indices stay out of the strip',
    name: 'omni',
    status: 'preview',
    metrics: indices({
      intelligence: 67,
      coding: 72,
      math: 90,
      reasoning: 61,
      science: 55,
      agents: 48,
      knowledge: 63,
      writing: 70,
    }),
  },
  { caption: 'No options at all (auto / older model) — nothing renders', name: 'bare' },
  { caption: 'Malformed JSON — degrades safely, nothing renders', name: 'broken', metrics: '{ not json' },
]

export const SPEC_CASES = FIXTURES.map(({ caption, name, cutoff, status, metrics }) => {
  // A missing cutoff or status makes its && expression undefined, and fixtureOptions then drops
  // that option; the bare fixture thus ends up with an empty list. A metrics array is wrapped in a
  // versioned object, while a string is passed on unwrapped so that broken JSON can reach the
  // parser.
  const options = fixtureOptions(name, {
    'knowledge.cutoff': cutoff && { version: 1, date: cutoff },
    'lifecycle.config': status && { version: 1, status },
    'evaluation.artificial-analysis': Array.isArray(metrics) ? { version: 1, metrics } : metrics,
  })
  return { caption, name, specs: parseModelSpecs({ options }) }
})
