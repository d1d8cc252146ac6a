import type { QueryClient } from '@tanstack/vue-query'

const deletedIds = new WeakMap<QueryClient, Set<string>>()

/** Ids are never reused, so late events and responses about a deleted record can be ignored. */
export function deletedRecordsOf(queryClient: QueryClient): Set<string> {
  let ids = deletedIds.get(queryClient)
  if (!ids) {
    ids = new Set()
    deletedIds.set(queryClient, ids)
  }
  return ids
}
