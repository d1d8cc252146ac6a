import type { ModelEntry } from '@api/records'
import { companyKey } from '../catalogue/modelRecords'

const PROVIDER_PREFIX = 'provider:'

export function providerRails(models: readonly ModelEntry[]) {
  const counts = new Map<string, number>()
  for (const company of models.map(companyKey)) counts.set(company, (counts.get(company) ?? 0) + 1)
  return [...counts].map(([company, count]) => ({ id: PROVIDER_PREFIX + company, company, count }))
}

/** A rail is `all`, `favorites` or `provider:<company>`; any other holds nothing. */
export function modelsOfRail(
  rail: string,
  models: readonly ModelEntry[],
  favoriteNames: readonly string[],
): readonly ModelEntry[] {
  if (rail === 'all') return models
  if (rail !== 'favorites') return models.filter((model) => PROVIDER_PREFIX + companyKey(model) === rail)
  return [...new Set(favoriteNames)].flatMap((name) => models.find((model) => model.name === name) ?? [])
}

/** Checks if the stored rail still has models. Undefined lists haven't loaded yet. */
export function judgeStoredRail(
  rail: string,
  models: readonly ModelEntry[] | undefined,
  favoriteNames: readonly string[] | undefined,
): 'keep' | 'fall-back' | 'undecided' {
  if (rail === 'all') return 'keep'
  if (rail !== 'favorites' && !rail.startsWith(PROVIDER_PREFIX)) return 'fall-back'
  if (!models || (rail === 'favorites' && !favoriteNames)) return 'undecided'
  return modelsOfRail(rail, models, favoriteNames ?? []).length ? 'keep' : 'fall-back'
}
