import type { LabModel } from '../page/useLabModels'

interface ResearchModelGroup {
  key: string
  /** Null for the favourites. */
  company: string | null
  models: LabModel[]
}

const companyOf = ({ entry }: LabModel) => entry?.company || 'Other'

/** Favourites, unless something is searched for, then each company. A favourite stands in both. */
export function groupResearchModels(
  models: readonly LabModel[],
  favorites: readonly string[],
  search: string,
): ResearchModelGroup[] {
  const query = search.trim().toLowerCase()
  const matches = models.filter(({ name, label }) =>
    [name, label].some((text) => text.toLowerCase().includes(query)),
  )
  const favored = query
    ? []
    : favorites.flatMap((favorite) => models.find(({ name }) => name === favorite) ?? [])
  const companies = [...new Set(matches.map(companyOf))].map((company) => ({
    key: `company:${company}`,
    company,
    models: matches.filter((model) => companyOf(model) === company),
  }))
  return favored.length ? [{ key: 'favorites', company: null, models: favored }, ...companies] : companies
}
