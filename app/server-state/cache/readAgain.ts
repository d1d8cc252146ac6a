import type { InvalidateQueryFilters, Query, QueryClient, QueryFilters } from '@tanstack/vue-query'

/** First reads that still look for a stored copy: their request comes later. */
export const queriesBeforeRequest = new WeakSet<Query>()

/** First fetches that are under way. They may already be outdated, so repeat them once they have finished. */
export const findFirstReads = (queryClient: QueryClient, filters: QueryFilters) =>
  queryClient
    .getQueryCache()
    .findAll({ ...filters, fetchStatus: 'fetching' })
    .filter((query) => query.state.data === undefined && !queriesBeforeRequest.has(query))

/** Invalidates the queries and refetches active ones. */
export async function readAgain(queryClient: QueryClient, filters: InvalidateQueryFilters) {
  const firstReads = findFirstReads(queryClient, filters)
  await queryClient.invalidateQueries(filters)
  const repeat = ({ queryKey }: { queryKey: readonly unknown[] }) =>
    queryClient.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
  await Promise.all(firstReads.map(repeat))
}
