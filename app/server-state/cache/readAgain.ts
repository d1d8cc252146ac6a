import type { InvalidateQueryFilters, QueryClient } from '@tanstack/vue-query'

/**
 * Reads again what screens show, and the rest when it is next shown. A first read that is under way may be as
 * old as the others: it is repeated when it has ended.
 */
export async function readAgain(queryClient: QueryClient, filters: InvalidateQueryFilters) {
  const firstReads = queryClient
    .getQueryCache()
    .findAll({ ...filters, fetchStatus: 'fetching' })
    .filter(({ state }) => state.data === undefined)
  await queryClient.invalidateQueries(filters)
  const repeat = ({ queryKey }: { queryKey: readonly unknown[] }) =>
    queryClient.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
  await Promise.all(firstReads.map(repeat))
}
