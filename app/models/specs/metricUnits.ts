export type MetricUnitKind = 'percent' | 'tokens-per-second' | 'usd' | 'seconds' | 'elo' | 'points' | 'number'

/** The first rule that fits decides. */
const UNIT_RULES: readonly [RegExp, MetricUnitKind][] = [
  [/^(?:percent|percentage|%)$/, 'percent'],
  [/usd|dollar|\$|price|cost/, 'usd'],
  [/token|throughput|tok\/?s|\btps\b|per\s*sec/, 'tokens-per-second'],
  [/second|latency|ttft|\bms\b/, 'seconds'],
  [/\belo\b|arena/, 'elo'],
  [/point|\bpts?\b/, 'points'],
]
const RATE_OR_SIZE = /\bper\b|\/|token|\bms\b|second|latency|throughput|byte|\bhz\b|fps/

const UNIT_ICONS: Record<MetricUnitKind, string | undefined> = {
  percent: undefined,
  points: 'icon-[solar--medal-star-bold-duotone]',
  elo: 'icon-[solar--ranking-bold-duotone]',
  seconds: 'icon-[solar--stopwatch-bold-duotone]',
  'tokens-per-second': 'icon-[solar--bolt-bold-duotone]',
  usd: 'icon-[solar--tag-price-bold-duotone]',
  number: 'icon-[solar--hashtag-bold-duotone]',
}

const KEY_COLORS = [
  'intelligence',
  'coding',
  'math',
  'reasoning',
  'science',
  'agents',
  'knowledge',
  'writing',
]
const KIND_COLORS: Partial<Record<MetricUnitKind, string>> = {
  points: 'points',
  elo: 'elo',
  seconds: 'latency',
  'tokens-per-second': 'speed',
  usd: 'price',
}

export function metricUnitKind(unit: string | null | undefined, value: number): MetricUnitKind {
  const name = unit?.trim().toLowerCase() ?? ''
  const rule = UNIT_RULES.find(([pattern]) => pattern.test(name))
  if (rule) return rule[1]
  return value >= 0 && value <= 100 && !RATE_OR_SIZE.test(name) ? 'percent' : 'number'
}

/** None for percents, which show as a gauge. */
export function metricUnitIcon(kind: MetricUnitKind): string | undefined {
  return UNIT_ICONS[kind]
}

/** A colour variable of the theme. */
export function metricColor(key: string, kind: MetricUnitKind): string {
  const byKey = KEY_COLORS.find((name) => key === `${name}-index`)
  return `--metric-${byKey ?? KIND_COLORS[kind] ?? 'fallback'}`
}

export function metricLabelFromKey(key: string): string {
  return key
    .replace(/-index$/, '')
    .split('-')
    .filter(Boolean)
    .map(capitalizeFirst)
    .join(' ')
}

export function capitalizeFirst(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

export function clampPct(value: number): number {
  return Math.min(100, Math.max(0, value))
}
