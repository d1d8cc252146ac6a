/*
 * Turns entries and search hits into rows that carry a snippet or null. Both parts share a map of
 * entries not yet listed: hits take theirs out, and the rest passes the title filter and the
 * comparator. The rows are copies, and the given arrays stay unchanged.
 */
import type { BrainEntrySearchResult, BrainGraph } from '@api/records'
import { createTextSearch } from '@/foundation/search/searchPattern'

type Entry = BrainGraph['nodes'][number]
type Comparator = (one: Entry, other: Entry) => number

export interface BrainIndexItem extends Entry {
  /** The excerpt found by the server's search. */
  snippet: string | null
}

export const BRAIN_INDEX_SORTS = ['recent', 'linked', 'title'] as const

export type BrainIndexSort = (typeof BRAIN_INDEX_SORTS)[number]

interface RankOptions {
  sort?: BrainIndexSort
  language?: string
  term?: string
  hits?: BrainEntrySearchResult['entries']
}

/** The server's hits in order, then other entries with a matching title. */
export function rankBrainIndexRows(
  entries: Entry[],
  { sort = 'recent', language, term = '', hits = [] }: RankOptions,
): BrainIndexItem[] {
  const isFound = createTextSearch(term)
  const remaining = new Map(entries.map((entry) => [entry.id, entry]))
  // Hits left over from an earlier search are ignored once the term is blank.
  const found = (term.trim() ? hits : []).flatMap(({ entryId, snippet }) => {
    const entry = remaining.get(entryId)
    // Keeps a repeated hit, or a hit whose title matches too, from being listed twice.
    remaining.delete(entryId)
    return entry ? [{ ...entry, snippet: snippet || null }] : []
  })
  const byTitle = [...remaining.values()]
    .filter(({ title }) => isFound(title))
    .sort(comparatorOf(sort, language))
  return [...found, ...byTitle.map((entry) => ({ ...entry, snippet: null }))]
}

function comparatorOf(sort: BrainIndexSort, language?: string): Comparator {
  // Numeric comparison puts 'Note 2' before 'Note 10'.
  const { compare } = new Intl.Collator(language, { numeric: true })
  // The swapped arguments put the newest first.
  const recent: Comparator = (one, other) => compare(other.createdAt, one.createdAt)
  if (sort === 'linked') return (one, other) => other.linkCount - one.linkCount || recent(one, other)
  if (sort === 'title') return (one, other) => compare(one.title, other.title) || recent(one, other)
  return recent
}
