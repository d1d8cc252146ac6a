import { MutationCache, type Query, QueryCache, QueryClient } from '@tanstack/vue-query'
import { queryRetryPolicy } from './queryRetryPolicy'

export interface CacheErrorHandler {
  onQueryCacheError: (error: unknown, query: Query<unknown, unknown>) => unknown
  onMutationCacheError: (error: unknown) => unknown
}

/** The query client. Errors also go to the handler, once it exists. */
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
