/*
 * Turns the loosely typed options of a catalogue model into a cutoff, a lifecycle and a list of
 * metrics, and picks the style classes for a lifecycle. A field of the wrong type becomes null,
 * and a malformed metric is dropped. Metrics are first checked one by one, then freed of repeated
 * keys, then brought from milliseconds to seconds. The status is lower-cased on reading, because
 * the lookups further down compare exact lower-case words.
 */
import type { ModelEntry } from '@api/records'
import { readModelOption } from '../catalogue/modelOptions'
import { metricUnitKind } from './metricUnits'

export interface ModelMetric {
  key: string
  value: number
  unit: string | null
  higherIsBetter: boolean
}

export interface ModelSpecs {
  /** Usually a date as "2026-01-31". */
  cutoff: string | null
  /** Null for an active model. */
  lifecycle: string | null
  metrics: readonly ModelMetric[]
}

export type SpecsById = ReadonlyMap<string, ModelSpecs>

/**
 * One object stands for all models without options. It is frozen together with its list, since a
 * change made through one model would show in the others.
 */
const NO_SPECS: ModelSpecs = Object.freeze({ cutoff: null, lifecycle: null, metrics: Object.freeze([]) })

export function parseModelSpecs(model: Pick<ModelEntry, 'options'> | null | undefined): ModelSpecs {
  if (!model?.options?.length) return NO_SPECS
  const date = readModelOption(model, 'knowledge.cutoff')?.date
  const status = readModelOption(model, 'lifecycle.config')?.status
  const metrics = readModelOption(model, 'evaluation.artificial-analysis')?.metrics
  // Lower-casing comes before the comparison with "active", so "ACTIVE" also ends as null.
  const lifecycle = typeof status === 'string' ? status.toLowerCase() : null
  return {
    cutoff: typeof date === 'string' && date ? date : null,
    lifecycle: lifecycle === 'active' ? null : lifecycle,
    metrics: Array.isArray(metrics) ? readMetrics(metrics) : [],
  }
}

export function parseSpecsById(models: readonly ModelEntry[]): SpecsById {
  // If two models share an id, the later one replaces the earlier.
  return new Map(models.map((model) => [model.id, parseModelSpecs(model)]))
}

/** True for deprecated models, which are listed separately and never suggested. */
export function isLegacyStatus(status: string | null | undefined): boolean {
  return status === 'legacy' || status === 'deprecated' || status === 'retiring'
}

const LEAVING = { chip: 'bg-amber/12 text-amber', dot: 'bg-amber' }
const TRIAL = { chip: 'bg-accent-soft text-accent-text', dot: 'bg-accent' }
const LIFECYCLE_STYLES = new Map([
  ['deprecated', { ...LEAVING, icon: 'icon-[solar--danger-triangle-bold-duotone]' }],
  ['legacy', { ...LEAVING, icon: 'icon-[solar--history-2-bold-duotone]' }],
  ['retiring', { ...LEAVING, icon: 'icon-[solar--clock-circle-bold-duotone]' }],
  ['beta', { ...TRIAL, icon: 'icon-[solar--test-tube-minimalistic-bold-duotone]' }],
  ['preview', { ...TRIAL, icon: 'icon-[solar--eye-bold-duotone]' }],
])
const NEUTRAL_STYLE = {
  chip: 'bg-hover text-ink-3',
  dot: 'bg-ink-3',
  icon: 'icon-[solar--info-circle-bold-duotone]',
}

export function lifecycleStyle(status: string | null | undefined): {
  chip: string
  dot: string
  icon: string
} {
  return LIFECYCLE_STYLES.get(status ?? '') ?? NEUTRAL_STYLE
}

/** Of a key that is listed twice, the first counts. */
function readMetrics(listed: unknown[]): ModelMetric[] {
  // A rejected metric becomes an empty list, which flatMap removes.
  const metrics = listed.flatMap((metric) => readMetric(metric) ?? [])
  // Rejected entries are already gone here, so a valid metric still counts when an invalid one
  // with its key came before it.
  return metrics.filter((metric) => metrics.find(({ key }) => key === metric.key) === metric).map(inSeconds)
}

/** Times are shown and compared in seconds. */
function inSeconds(metric: ModelMetric): ModelMetric {
  const isMilliseconds =
    metricUnitKind(metric.unit, metric.value) === 'seconds' && /\bms\b|millisecond/i.test(metric.unit ?? '')
  return isMilliseconds ? { ...metric, value: metric.value / 1000, unit: 'seconds' } : metric
}

function readMetric(metric: unknown): ModelMetric | null {
  if (typeof metric !== 'object' || metric === null) return null
  const { key, value, unit, higherIsBetter } = metric as Record<string, unknown>
  // NaN and the infinities are of type number too, hence the extra check. Zero and negative values
  // pass.
  if (typeof key !== 'string' || !key || typeof value !== 'number' || !Number.isFinite(value)) return null
  // Only an explicit false means that lower is better; a missing flag counts as true.
  return {
    key,
    value,
    unit: typeof unit === 'string' ? unit : null,
    higherIsBetter: higherIsBetter !== false,
  }
}
