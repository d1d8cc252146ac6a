import type { InvalidateQueryFilters, Query, QueryClient } from '@tanstack/vue-query'

/** First reads that still look for a stored copy: their request comes later. */
export const queriesBeforeRequest = new WeakSet<Query>()

/**
 * Invalidates the queries and refetches active ones. A first fetch that is under way may already be
 * outdated, so it is repeated once it has finished.
 */
export async function readAgain(queryClient: QueryClient, filters: InvalidateQueryFilters) {
  const firstReads = queryClient
    .getQueryCache()
    .findAll({ ...filters, fetchStatus: 'fetching' })
    .filter((query) => query.state.data === undefined && !queriesBeforeRequest.has(query))
  await queryClient.invalidateQueries(filters)
  const repeat = ({ queryKey }: { queryKey: readonly unknown[] }) =>
    queryClient.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
  await Promise.all(firstReads.map(repeat))
}
