import type { Query, QueryClient } from '@tanstack/vue-query'

/** Removes unobserved queries now and observed ones once their last observer is gone. */
export function removeWhenUnobserved(queryClient: QueryClient, predicate: (query: Query) => boolean) {
  const cache = queryClient.getQueryCache()
  const observed = new Set<Query>()
  for (const query of cache.findAll({ predicate })) {
    if (query.getObserversCount()) observed.add(query)
    else cache.remove(query)
  }
  if (!observed.size) return
  const unsubscribe = cache.subscribe(({ type, query }) => {
    const isLeft = type === 'removed' || (type === 'observerRemoved' && !query.getObserversCount())
    if (!isLeft || !observed.delete(query)) return
    cache.remove(query)
    if (!observed.size) unsubscribe()
  })
}
