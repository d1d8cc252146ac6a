import type { ModelEntry } from '@api/records'
import { readModelOption } from '../catalogue/modelOptions'

export const REASONING_EFFORTS = ['minimal', 'low', 'medium', 'high', 'xhigh', 'max'] as const
export type ReasoningEffort = (typeof REASONING_EFFORTS)[number]

/** Automatic models have no options. */
export type ReasoningModel = object & Partial<Pick<ModelEntry, 'options'>>

export interface ReasoningConfig {
  enabled: boolean
  /** The model chooses its effort itself, up to the chosen one. */
  adaptive: boolean
  efforts: readonly ReasoningEffort[]
  default: ReasoningEffort | null
}

const NO_REASONING_CONFIG: ReasoningConfig = Object.freeze({
  enabled: false,
  adaptive: false,
  efforts: Object.freeze([]),
  default: null,
})

const OFF_MODES: unknown[] = ['disabled', 'off', 'none', 'false']

export function parseReasoningConfig(model: ReasoningModel | null | undefined): ReasoningConfig {
  const config = readModelOption(model, 'reasoning.config')
  if (!config) return NO_REASONING_CONFIG
  const setting = (...keys: string[]) => keys.map((key) => config[key]).find((value) => value != null)

  const listed = setting('efforts', 'values', 'levels', 'options', 'allowed')
  const efforts = REASONING_EFFORTS.filter((effort) => Array.isArray(listed) && listed.includes(effort))
  const mode = setting('mode', 'type', 'status', 'state')
  const modeName = typeof mode === 'string' ? mode.toLowerCase() : null
  const preferred = setting('default', 'defaultEffort', 'defaultValue')
  return {
    enabled: !OFF_MODES.includes(modeName) && config.enabled !== false && efforts.length > 0,
    adaptive: modeName === 'adaptive' || config.adaptive === true,
    efforts,
    default: efforts.find((effort) => effort === preferred) ?? null,
  }
}

/** The nearest effort that the model allows, the lower one of two equally near. */
export function clampReasoningEffort(effort: ReasoningEffort, { efforts }: ReasoningConfig): ReasoningEffort {
  if (!efforts.length || efforts.includes(effort)) return effort
  const distance = (candidate: ReasoningEffort) =>
    Math.abs(ladderPosition(candidate) - ladderPosition(effort))
  return efforts.reduce((best, candidate) => (distance(candidate) < distance(best) ? candidate : best))
}

export function reasoningEffortTier(effort: string): 'low' | 'medium' | 'high' {
  const position = ladderPosition(effort)
  if (position <= 1) return 'low'
  return position <= 3 ? 'medium' : 'high'
}

function ladderPosition(effort: string): number {
  return (REASONING_EFFORTS as readonly string[]).indexOf(effort)
}
