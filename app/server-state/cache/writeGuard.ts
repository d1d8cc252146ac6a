import { hashKey, partialMatchKey, type QueryKey } from '@tanstack/vue-query'

export interface EntryFacts {
  queryKey: QueryKey
  data: unknown
  dataUpdatedAt: number
}

export interface EntryFilter {
  queryKey: QueryKey
  exact?: boolean
  predicate?: (entry: Pick<EntryFacts, 'queryKey' | 'data'>) => boolean
  /** A later mark with the same key replaces the earlier one. */
  invalidationKey?: string
}

/** Remembers deletions and their times, so that a late write can't restore older data. */
export function createWriteGuard(ownerOf: (queryKey: QueryKey) => unknown, now: () => number = Date.now) {
  const scopes = new Map<string, { filter: EntryFilter; at: number }>()
  const users = new Map<unknown, number>()
  let everybodyAt = Number.NEGATIVE_INFINITY
  let anonymousScopes = 0

  function nameOf(filter: EntryFilter) {
    if (filter.invalidationKey) return filter.invalidationKey
    if (filter.predicate) return `anonymous:${anonymousScopes++}`
    return `${filter.exact ? 'exact' : 'prefix'}:${hashKey(filter.queryKey)}`
  }

  return {
    markScope: (filter: EntryFilter) => {
      scopes.set(nameOf(filter), { filter, at: now() })
    },
    markUser: (uid: string) => {
      users.set(uid, now())
    },
    markEverybody() {
      users.clear()
      everybodyAt = now()
    },
    /** Whether the data is older than a deletion that covers it. */
    refuses(entry: EntryFacts) {
      const purgedAt = Math.max(everybodyAt, users.get(ownerOf(entry.queryKey)) ?? everybodyAt)
      if (entry.dataUpdatedAt <= purgedAt) return true
      for (const { filter, at } of scopes.values()) {
        if (entry.dataUpdatedAt <= at && matchesEntry(filter, entry)) return true
      }
      return false
    },
  }
}

export function matchesEntry(filter: EntryFilter, entry: Pick<EntryFacts, 'queryKey' | 'data'>) {
  const keyMatches = filter.exact
    ? hashKey(filter.queryKey) === hashKey(entry.queryKey)
    : partialMatchKey(entry.queryKey, filter.queryKey)
  return keyMatches && (filter.predicate?.(entry) ?? true)
}
