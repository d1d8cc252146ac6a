/*
 * Supplies the fixed model list that the setup works with while its source is the sandbox. The
 * rows are written compactly by company and flattened into setup entries, with the company moved
 * into each entry. Row order survives the flattening, and other code relies on it when it looks
 * for the first model that suits a role.
 */
import { ROLES, type SetupModelEntry, type SetupRole } from './setupModels'

/**
 * The rows are destructured by position, so a new column has to be added here, in the rows and in
 * the mapping below.
 */
type Row = [name: string, label: string, suits: readonly SetupRole[], weight: number, blurb: string]

/**
 * Without "as const" this would widen to string[] and no longer fit the role type.
 */
const LOOP = ['research'] as const
const WRITER = ['synthesis'] as const

/**
 * The first research model is gpt-5-mini, because gpt-5 above it suits only synthesis; gpt-5 is
 * the first for synthesis. The tests expect this pair, so moving gpt-5-mini to the top would
 * change both the defaults and the tests. Weights are compared across companies: of the 20 models
 * that suit research, sorted by weight, index 10 is deepseek-v3-2 with 48.
 */
const BY_COMPANY: Record<string, Row[]> = {
  OpenAI: [
    ['gpt-5', 'GPT-5', WRITER, 88, 'Weighs conflicting sources and says which it trusts.'],
    ['gpt-5-mini', 'GPT-5 Mini', ROLES, 45, 'Quick in the loop, tidy in a short report.'],
    ['gpt-4.1', 'GPT-4.1', LOOP, 58, 'Reliable query planner — steady across long tool loops.'],
    ['gpt-4.1-mini', 'GPT-4.1 Mini', LOOP, 30, 'Cheap enough for wide rounds.'],
    ['gpt-4.1-nano', 'GPT-4.1 Nano', LOOP, 10, 'The fastest loop, for simple questions.'],
    ['gpt-4o', 'GPT-4o', ROLES, 55, 'An all-rounder in either seat.'],
    ['o3', 'o3', LOOP, 90, 'Reasons before every query.'],
    ['o4-mini', 'o4 Mini', LOOP, 52, 'Reasoning at a lighter cost.'],
  ],
  Anthropic: [
    ['claude-opus-4-1', 'Claude Opus 4.1', WRITER, 95, 'Long, carefully argued reports.'],
    ['claude-sonnet-4-5', 'Claude Sonnet 4.5', WRITER, 75, 'Clear prose with a firm structure.'],
    ['claude-haiku-4-5', 'Claude Haiku 4.5', LOOP, 35, 'Brisk follow-up queries.'],
  ],
  Google: [
    ['gemini-2-5-pro', 'Gemini 2.5 Pro', WRITER, 80, 'Holds many sources in view at once.'],
    ['gemini-2-5-flash', 'Gemini 2.5 Flash', LOOP, 38, 'Skims long pages quickly.'],
    ['gemini-2-0-flash', 'Gemini 2.0 Flash', LOOP, 20, 'A light loop for broad scans.'],
  ],
  xAI: [
    ['grok-4', 'Grok 4', ROLES, 82, 'Follows recent events closely.'],
    ['grok-3-mini', 'Grok 3 Mini', LOOP, 25, 'Short rounds on current topics.'],
  ],
  DeepSeek: [
    ['deepseek-v3-2', 'DeepSeek V3.2', LOOP, 48, 'Thorough on technical questions.'],
    ['deepseek-r1', 'DeepSeek R1', LOOP, 72, 'Thinks a thread through before it asks.'],
  ],
  Qwen: [
    ['qwen3-max', 'Qwen3 Max', ROLES, 70, 'Searches and writes in many languages.'],
    ['qwen3-32b', 'Qwen3 32B', LOOP, 28, 'A compact multilingual planner.'],
  ],
  'Moonshot AI': [['kimi-k2', 'Kimi K2', WRITER, 62, 'Turns long notes into a readable story.']],
  Perplexity: [
    ['sonar-pro', 'Sonar Pro', LOOP, 60, 'Search-native: citations come back attached.'],
    ['sonar', 'Sonar', LOOP, 22, 'Quick lookups with sources.'],
  ],
  Meta: [
    ['llama-4-maverick', 'Llama 4 Maverick', ROLES, 50, 'An open model for both jobs.'],
    ['llama-4-scout', 'Llama 4 Scout', LOOP, 26, 'Reads very long pages in one go.'],
  ],
}

/** The order fixes the company groups and the default picks. */
export const SANDBOX_RESEARCH_MODELS: SetupModelEntry[] = Object.entries(BY_COMPANY).flatMap(
  ([company, rows]) =>
    rows.map(([name, label, suits, weight, blurb]) => ({
      name,
      label,
      suits,
      weight,
      blurb,
      entry: { id: name, company },
    })),
)
