import { MutationCache, type Query, QueryCache, QueryClient } from '@tanstack/vue-query'
import { queryRetryPolicy } from './queryRetryPolicy'

export interface CacheErrorHandler {
  onQueryCacheError: (error: unknown, query: Query<unknown, unknown>) => unknown
  onMutationCacheError: (error: unknown) => unknown
}

/** All server data lives here. Errors also go to the handler, once there is one. */
export function createQueryCache(errorHandler: () => CacheErrorHandler | undefined) {
  return new QueryClient({
    queryCache: new QueryCache({
      onError: (error, query) =>
        void errorHandler()?.onQueryCacheError(error, query as Query<unknown, unknown>),
    }),
    mutationCache: new MutationCache({
      onError: (error) => void errorHandler()?.onMutationCacheError(error),
    }),
    defaultOptions: {
      queries: { refetchOnReconnect: true, refetchOnWindowFocus: true, retry: queryRetryPolicy },
    },
  })
}
