import type { Query, QueryClient } from '@tanstack/vue-query'

/** Removes the queries: at once, or when the screen that still shows one has left it. Back must not find it. */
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
