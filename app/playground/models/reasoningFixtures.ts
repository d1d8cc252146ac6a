/*
 * Supplies two sets of reasoning settings for the playground: ready-made effort ladders, and raw
 * configurations run through the real parser. The ladders are written in their final form and
 * bypass parsing. PARSER_CASES is built once at module load, by wrapping a raw value as a model
 * option and passing it to parseReasoningConfig, so it shows what the parser makes of odd input.
 */
import {
  parseReasoningConfig,
  REASONING_EFFORTS,
  type ReasoningEffort,
} from '@/models/selection/reasoningConfig'
import { fixtureOptions } from './fixtureOptions'

interface EffortLadder {
  caption: string
  efforts: readonly ReasoningEffort[]
  /** Where the control starts. */
  effort: ReasoningEffort
  adaptive?: true
}

export const EFFORT_LADDERS: EffortLadder[] = [
  { caption: 'Full range (minimal → max)', efforts: REASONING_EFFORTS, effort: 'high' },
  { caption: 'Classic three (low / medium / high)', efforts: ['low', 'medium', 'high'], effort: 'medium' },
  { caption: 'Four steps (low → xhigh)', efforts: ['low', 'medium', 'high', 'xhigh'], effort: 'low' },
  { caption: 'Two steps (medium / high)', efforts: ['medium', 'high'], effort: 'medium' },
  {
    caption: 'Adaptive (auto-selects, with a ceiling)',
    efforts: ['minimal', 'low', 'medium', 'high', 'max'],
    effort: 'medium',
    adaptive: true,
  },
]

/**
 * An object reaches the parser as JSON text, the string '{ not json' goes through as it stands and
 * so stays malformed, and undefined yields an empty option list instead of an option without a
 * value.
 */
const RAW_CONFIGS = {
  'mode:enabled + efforts + default': {
    version: 1,
    mode: 'enabled',
    efforts: ['low', 'medium', 'high'],
    default: 'medium',
  },
  'mode:adaptive': { version: 1, mode: 'adaptive', efforts: ['minimal', 'low', 'medium', 'high', 'max'] },
  'mode:disabled → no control': { version: 1, mode: 'disabled', efforts: ['low', 'high'] },
  'alias keys (type / values / defaultEffort)': {
    type: 'enabled',
    values: ['low', 'high', 'max'],
    defaultEffort: 'high',
  },
  'boolean enabled:false → no control': { enabled: false, efforts: ['low', 'medium'] },
  'unknown efforts filtered out': { mode: 'enabled', efforts: ['low', 'banana', 'ULTRA', 'high'] },
  'out-of-order + dupes → canonical, de-duped': {
    mode: 'enabled',
    efforts: ['high', 'low', 'high', 'medium'],
  },
  'default not in efforts → dropped': { mode: 'enabled', efforts: ['low', 'medium'], default: 'max' },
  'empty efforts → no control': { mode: 'enabled', efforts: [] },
  'malformed JSON → no control': '{ not json',
  'no reasoning.config option → no control': undefined,
}

export const PARSER_CASES = Object.entries(RAW_CONFIGS).map(([caption, raw]) => ({
  caption,
  config: parseReasoningConfig({ options: fixtureOptions('fixture', { 'reasoning.config': raw }) }),
}))
