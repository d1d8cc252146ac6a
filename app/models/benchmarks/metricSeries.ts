import type { ModelEntry } from '@api/records'
import { modelCompany } from '../catalogue/modelRecords'
import { parseReasoningConfig } from '../selection/reasoningConfig'
import type { ModelMetric, SpecsById } from '../specs/modelSpecs'
import type { FormattedMetricValue } from '../specs/specFormat'
import { companyBrandColor } from './companyBrandColor'

export interface MetricBar {
  name: string
  label: string
  company: string
  color: string
  value: number
  figure: FormattedMetricValue
  reasoning: boolean
  negative: boolean
  /** Stands on the zero line, or hangs from it. */
  barStyle: { top?: string; bottom?: string; height: string }
}

interface MetricTick {
  value: number
  /** From the top of the scale, like `zeroPct`. */
  pct: number
}

export interface MetricSeries extends Omit<ModelMetric, 'value'> {
  /** Best first. */
  bars: MetricBar[]
  min: number
  max: number
  zeroPct: number
  ticks: MetricTick[]
  hasNegative: boolean
}

interface SeriesOptions {
  models: readonly ModelEntry[]
  specsById: SpecsById
  label: (model: ModelEntry) => string
  format: (value: number, unit: string | null) => FormattedMetricValue
}

interface Entry extends ModelMetric {
  model: ModelEntry
}

const TICK_STEPS = [1, 2, 5, 10, 20, 25, 50, 100, 200, 250, 500, 1000, 2000, 5000]
const TARGET_TICK_COUNT = 4
const MAX_TICK_INTERVALS = 20
const MIN_MODELS_PER_METRIC = 2

/** One series for each metric that several models report. */
export function buildMetricSeries(options: SeriesOptions): MetricSeries[] {
  const entriesByKey = new Map<string, Entry[]>()
  for (const model of options.models) {
    for (const metric of options.specsById.get(model.id)?.metrics ?? []) {
      const entries = entriesByKey.get(metric.key) ?? []
      entries.push({ ...metric, model })
      entriesByKey.set(metric.key, entries)
    }
  }
  return [...entriesByKey.values()]
    .filter((entries) => entries.length >= MIN_MODELS_PER_METRIC)
    .map((entries) => buildSeries(entries, options))
}

function buildSeries(entries: Entry[], { label, format }: SeriesOptions): MetricSeries {
  const { key, unit, higherIsBetter } = entries[0]!
  const values = entries.map(({ value }) => value)
  const min = Math.min(0, ...values)
  const max = values.some(Boolean) ? Math.max(0, ...values) : 1
  const span = max - min
  const zeroPct = percentOf(max, span)

  const bars = [...entries]
    .sort((a, b) => (higherIsBetter ? b.value - a.value : a.value - b.value))
    .map(({ model, value }): MetricBar => {
      const height = `${percentOf(Math.abs(value), span)}%`
      return {
        name: model.name,
        label: label(model),
        company: modelCompany(model),
        color: companyBrandColor(modelCompany(model)),
        value,
        figure: format(value, unit),
        reasoning: parseReasoningConfig(model).enabled,
        negative: value < 0,
        barStyle:
          value < 0 ? { top: `${zeroPct}%`, height } : { bottom: `${percentOf(-min, span)}%`, height },
      }
    })
  return {
    key,
    unit,
    higherIsBetter,
    bars,
    min,
    max,
    zeroPct,
    ticks: buildTicks(min, max),
    hasNegative: min < 0,
  }
}

function buildTicks(min: number, max: number): MetricTick[] {
  const span = max - min
  const step = pickTickStep(span)
  const first = Math.ceil(min / step)
  const last = Math.floor(max / step)
  if (last - first > MAX_TICK_INTERVALS) return []
  return Array.from({ length: last - first + 1 }, (_, index) => (first + index) * step)
    .filter((value) => value !== 0)
    .map((value) => ({ value, pct: percentOf(max - value, span) }))
}

function pickTickStep(span: number): number {
  const distance = (step: number) => Math.abs(span / step - TARGET_TICK_COUNT)
  return TICK_STEPS.reduce((best, step) => (distance(step) < distance(best) ? step : best))
}

function percentOf(part: number, whole: number): number {
  return Math.round((part / whole) * 10_000) / 100
}
