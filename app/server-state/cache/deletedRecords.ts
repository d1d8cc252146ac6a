import type { QueryClient } from '@tanstack/vue-query'

const deletedIds = new WeakMap<QueryClient, Set<string>>()

/** Ids are never given twice: what was deleted stays so, however late other news of it arrive. */
export function deletedRecordsOf(queryClient: QueryClient): Set<string> {
  let ids = deletedIds.get(queryClient)
  if (!ids) {
    ids = new Set()
    deletedIds.set(queryClient, ids)
  }
  return ids
}
