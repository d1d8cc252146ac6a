import type { ModelEntry } from '@api/records'
import { parseReasoningConfig } from '../selection/reasoningConfig'
import { isLegacyStatus, type ModelMetric, type SpecsById } from '../specs/modelSpecs'
import type { FinderAnswers } from './finderQuestions'

type Family = 'intelligence' | 'coding' | 'omniscience'
type Weights = Record<Family, number>

interface FinderReading extends Pick<ModelMetric, 'key' | 'value' | 'unit'> {
  metric: Family
  /** From 0 for the worst model to 1 for the best. */
  norm: number
  rank: number
  of: number
}

export type FinderReason =
  | { kind: 'metric-rank'; metric: Family; key: string; rank: number }
  | { kind: 'reasoning' | 'caution-invents' }

export interface FinderResult {
  model: ModelEntry
  score: number
  fitPct: number
  readings: FinderReading[]
  reasons: FinderReason[]
}

/** The evaluation keys that can feed each family, in order of preference. */
const FINDER_METRIC_KEYS: Record<Family, string[]> = {
  intelligence: ['intelligence-index', 'intelligence'],
  coding: ['coding-index', 'coding'],
  omniscience: ['aa-omniscience-index', 'aa-omniscience', 'omniscience-index', 'omniscience'],
}
const FAMILIES = Object.keys(FINDER_METRIC_KEYS) as Family[]

const FINDER_FOCUS_WEIGHTS: Record<FinderAnswers['focus'], Weights> = {
  everyday: { intelligence: 0.7, coding: 0.05, omniscience: 0.25 },
  coding: { intelligence: 0.3, coding: 0.6, omniscience: 0.1 },
  research: { intelligence: 0.35, coding: 0, omniscience: 0.65 },
  everything: { intelligence: 0.45, coding: 0.3, omniscience: 0.25 },
}
const FINDER_RIGOR_BONUS: Record<FinderAnswers['rigor'], number> = { critical: 0.3, helpful: 0.1, relaxed: 0 }

const MAX_RANK_REASONS = 2
const WORST_PRAISED_RANK = 3
const MIN_MODELS_FOR_RANK = 4

/** The best first. */
export function scoreFinderModels(
  models: readonly ModelEntry[],
  specsById: SpecsById,
  answers: FinderAnswers,
): FinderResult[] {
  const weights = weightsFor(answers)
  const current = models.filter((model) => !isLegacyStatus(specsById.get(model.id)?.lifecycle))
  const readingsByFamily = FAMILIES.map((family) => readFamily(family, current, specsById))

  const results = current.flatMap((model) => {
    const readings = readingsByFamily.flatMap((byModel) => byModel.get(model) ?? [])
    if (!readings.length) return []
    const score = readings.reduce((sum, { metric, norm }) => sum + weights[metric] * norm, 0)
    const reasons = reasonsFor(model, readings, weights)
    return { model, score, fitPct: Math.round(score * 100), readings, reasons }
  })
  return results.sort((a, b) => b.score - a.score || a.model.name.localeCompare(b.model.name))
}

function weightsFor({ focus, rigor }: FinderAnswers): Weights {
  const { intelligence, coding, omniscience: base } = FINDER_FOCUS_WEIGHTS[focus]
  const omniscience = base + FINDER_RIGOR_BONUS[rigor]
  const sum = intelligence + coding + omniscience
  return { intelligence: intelligence / sum, coding: coding / sum, omniscience: omniscience / sum }
}

/** Compares the models that report the family with each other. */
function readFamily(family: Family, models: readonly ModelEntry[], specsById: SpecsById) {
  const reported = models.flatMap((model) => {
    const metrics = specsById.get(model.id)?.metrics ?? []
    const [metric] = FINDER_METRIC_KEYS[family].flatMap((key) => metrics.filter((each) => each.key === key))
    return metric ? { model, ...metric } : []
  })
  const values = reported.map(({ value }) => value)
  const min = Math.min(...values)
  const range = Math.max(...values) - min

  const readings = new Map<ModelEntry, FinderReading>()
  for (const { model, key, value, unit } of reported) {
    const norm = range ? (value - min) / range : 0.5
    const rank = values.filter((other) => other > value).length + 1
    readings.set(model, { metric: family, key, value, unit, norm, rank, of: values.length })
  }
  return readings
}

function reasonsFor(model: ModelEntry, readings: FinderReading[], weights: Weights): FinderReason[] {
  const reasons = readings
    .filter(({ rank, of }) => rank <= WORST_PRAISED_RANK && of >= MIN_MODELS_FOR_RANK)
    .sort((a, b) => weights[b.metric] - weights[a.metric])
    .slice(0, MAX_RANK_REASONS)
    .map(({ metric, key, rank }): FinderReason => ({ kind: 'metric-rank', metric, key, rank }))
  if (parseReasoningConfig(model).enabled) reasons.push({ kind: 'reasoning' })

  const invents = readings.some(({ metric, value }) => metric === 'omniscience' && value < 0)
  return invents ? [...reasons.slice(0, 2), { kind: 'caution-invents' }] : reasons
}
