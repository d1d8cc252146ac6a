import type { BrainEntrySearchResult, BrainGraph } from '@api/records'
import { createTextSearch } from '@/foundation/search/searchPattern'

type Entry = BrainGraph['nodes'][number]
type Comparator = (one: Entry, other: Entry) => number

export interface BrainIndexItem extends Entry {
  /** The excerpt found by the server's search. */
  snippet: string | null
}

const collator = new Intl.Collator()
const recent: Comparator = (one, other) => collator.compare(other.createdAt, one.createdAt)

export const BRAIN_INDEX_SORTS = {
  recent,
  linked: (one, other) => other.linkCount - one.linkCount || recent(one, other),
  title: (one, other) => collator.compare(one.title, other.title) || recent(one, other),
} satisfies Record<string, Comparator>

export type BrainIndexSort = keyof typeof BRAIN_INDEX_SORTS

interface RankOptions {
  sort?: BrainIndexSort
  term?: string
  hits?: BrainEntrySearchResult['entries']
}

/** The server's hits in order, then other entries with a matching title. */
export function rankBrainIndexRows(
  entries: Entry[],
  { sort = 'recent', term = '', hits = [] }: RankOptions,
): BrainIndexItem[] {
  const isFound = createTextSearch(term)
  const remaining = new Map(entries.map((entry) => [entry.id, entry]))
  const found = (term.trim() ? hits : []).flatMap(({ entryId, snippet }) => {
    const entry = remaining.get(entryId)
    remaining.delete(entryId)
    return entry ? [{ ...entry, snippet: snippet || null }] : []
  })
  const byTitle = [...remaining.values()].filter(({ title }) => isFound(title)).sort(BRAIN_INDEX_SORTS[sort])
  return [...found, ...byTitle.map((entry) => ({ ...entry, snippet: null }))]
}
