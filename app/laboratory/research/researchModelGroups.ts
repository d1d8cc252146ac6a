import { translate } from '@/foundation/i18n/i18n'
import { createTextSearch } from '@/foundation/search/searchPattern'
import type { LabModel } from '../page/useLabModels'

interface ResearchModelGroup<Model> {
  key: string
  /** Null for the favourites. */
  company: string | null
  models: Model[]
}

const companyOf = ({ entry }: LabModel) => entry?.company || translate('other-companies')

export function searchResearchModels<Model extends LabModel>(models: readonly Model[], search: string) {
  const isFound = createTextSearch(search)
  return models.filter(({ name, label }) => isFound(name, label))
}

/** Favourites, unless something is searched for, then each company. A favourite stands in both. */
export function groupResearchModels<Model extends LabModel>(
  models: readonly Model[],
  favorites: readonly string[],
  search: string,
): ResearchModelGroup<Model>[] {
  const matches = searchResearchModels(models, search)
  const favored = search.trim()
    ? []
    : favorites.flatMap((favorite) => models.find(({ name }) => name === favorite) ?? [])
  const companies = [...new Set(matches.map(companyOf))].map((company) => ({
    key: `company:${company}`,
    company,
    models: matches.filter((model) => companyOf(model) === company),
  }))
  return favored.length ? [{ key: 'favorites', company: null, models: favored }, ...companies] : companies
}
