import { isAutoModel } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { matchesModelQuery } from '../catalogue/matchesModelQuery'
import { companyKey, isModelAllowed } from '../catalogue/modelRecords'
import { isLegacyStatus, parseModelSpecs } from '../specs/modelSpecs'

interface PickerGroup {
  key: string
  kind: 'favorites' | 'company' | 'legacy'
  company?: string
  models: ModelEntry[]
}

interface PickerFilter {
  query: string
  allowedModelIds?: readonly string[] | null
  requireAttachments?: boolean
}

export function pickerCandidates(
  catalogue: readonly ModelEntry[],
  { query, allowedModelIds, requireAttachments }: PickerFilter,
) {
  return catalogue.filter(
    (model) =>
      !isAutoModel(model.id) &&
      isModelAllowed(model, allowedModelIds) &&
      (!requireAttachments || !!model.attachmentConstraints) &&
      matchesModelQuery(model, query),
  )
}

/** Favourites, then each company, then what is on its way out. A favourite stands in its company's group too. */
export function groupPickerModels(
  candidates: readonly ModelEntry[],
  favorites: readonly string[],
  query: string,
) {
  const isLegacy = (model: ModelEntry) => isLegacyStatus(parseModelSpecs(model).lifecycle)
  const favored = query.trim()
    ? []
    : favorites.flatMap((name) => candidates.find((model) => model.name === name) ?? [])
  const current = candidates.filter((model) => !isLegacy(model))
  const groups: PickerGroup[] = [
    { key: 'favorites', kind: 'favorites', models: favored },
    ...[...new Set(current.map(companyKey))].map((company) => ({
      key: `company:${company}`,
      kind: 'company' as const,
      company,
      models: current.filter((model) => companyKey(model) === company),
    })),
    { key: 'legacy', kind: 'legacy', models: candidates.filter(isLegacy) },
  ]
  return groups.filter(({ models }) => models.length > 0)
}
