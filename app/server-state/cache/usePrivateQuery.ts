import type { CallOptions, OmbrixClient } from '@api/client'
import {
  type InfiniteData,
  partialMatchKey,
  type Query,
  type QueryFunctionContext,
  type QueryKey,
  type UseInfiniteQueryOptions,
  type UseInfiniteQueryReturnType,
  type UseQueryOptions,
  type UseQueryReturnType,
  useInfiniteQuery,
  useQuery,
} from '@tanstack/vue-query'
import { type MaybeRefOrGetter, toValue } from 'vue'
import { findService, useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { type Persistence, persistenceOf } from './persistence'
import { usePrivateQueryGate } from './privateQueries'
import type { OptionalId } from './queryKeyParts'
import { type Paging, rereadPages } from './rereadPages'

export const MINUTE_MS = 60_000

export type ReactiveId = MaybeRefOrGetter<OptionalId>
export type ReactiveFlag = MaybeRefOrGetter<boolean>

interface Conditions {
  /** The query waits until there is such an id. */
  of?: ReactiveId
  enabled?: ReactiveFlag
}

interface Description {
  queryKey: QueryKey
  enabled?: boolean
  /** How long the data counts as fresh. */
  staleMinutes?: number
  /** How long the data stays after its last reader has gone. */
  keptMinutes?: number
  /** Where the data survives a restart. */
  store?: keyof Persistence
  /** Another way to bring known data up to date, where there is one. */
  readAgain?: (query: Query, call: CallOptions) => (() => Promise<unknown>) | undefined
}

interface SingleQuery<Data> extends Description {
  read: (api: OmbrixClient, call: CallOptions) => Promise<Data>
  /** How long to wait before the next poll, while the page is visible. */
  refetchInterval?: (query: Query<Data>) => number | false
  initialData?: () => Data | undefined
  initialDataUpdatedAt?: number
  /** While a key loads that differs in its last part only, the data of the one before stays. */
  keepsPreviousData?: boolean
}

interface PagedQuery<Page, PageParam> extends Description, Paging<Page, PageParam> {
  /** For numbered pages: when the number of all records has changed, the pages have shifted and are read again. */
  countAll?: (page: Page) => number
  read: (api: OmbrixClient, page: PageParam, call: CallOptions) => Promise<Page>
  /** Merges a refetched first page into the cached pages, or returns undefined. Not used after missed events. */
  renew?: (known: InfiniteData<Page, PageParam>, first: Page) => InfiniteData<Page, PageParam> | undefined
}

/**
 * Reads data of the signed-in person. The description is made again whenever something that it reads changes;
 * what a request needs is taken there, so that a query always fetches what its key says.
 */
export function usePrivateQuery<Data>(
  conditions: Conditions,
  describe: (uid: string, id: string) => SingleQuery<Data>,
): UseQueryReturnType<Data, Error> {
  const api = useService('$api')
  const complete = useCompletion(conditions)
  const options = () =>
    complete((uid, id) => {
      const { read, keepsPreviousData, ...query } = describe(uid, id)
      return {
        ...query,
        queryFn: ({ signal }: CallOptions) => read(api, { signal }),
        placeholderData: (previous: Data | undefined, { queryKey = [] }: Partial<Query> = {}) =>
          keepsPreviousData && partialMatchKey(queryKey, query.queryKey.slice(0, -1)) ? previous : undefined,
      }
    }) as UseQueryOptions<Data>
  return useQuery(options, useService('$queryClient'))
}

export function usePrivatePages<Page, PageParam>(
  conditions: Conditions,
  describe: (uid: string, id: string) => PagedQuery<Page, PageParam>,
): UseInfiniteQueryReturnType<InfiniteData<Page, PageParam>, Error> {
  type Options = UseInfiniteQueryOptions<Page, Error, InfiniteData<Page, PageParam>, QueryKey, PageParam>
  const api = useService('$api')
  const complete = useCompletion(conditions)
  const options = () =>
    complete((uid, id) => {
      const described = describe(uid, id)
      const { read, renew, countAll, reachesEndOf: _, ...query } = described
      return {
        ...query,
        queryFn: ({ signal, pageParam }: CallOptions & { pageParam: PageParam }) =>
          read(api, pageParam, { signal }),
        readAgain: ({ state }: Query, call: CallOptions) => {
          const known = state.data as InfiniteData<Page, PageParam> | undefined
          const withNextPage = !!state.fetchMeta?.fetchMore
          if (!known || (known.pages.length < 2 && !withNextPage)) return undefined
          const readPage = (pageParam: PageParam) => read(api, pageParam, call)
          const readAll = () => rereadPages(known, readPage, described, { withNextPage })
          // Invalidated pages may have shifted or missed events: nothing is appended to them or merged into them.
          if (state.isInvalidated) return readAll
          if (withNextPage && countAll)
            return async () => {
              const pageParam = query.getNextPageParam(
                known.pages.at(-1)!,
                known.pages,
                known.pageParams.at(-1)!,
              )
              if (pageParam === null || pageParam === undefined) return known
              const page = await readPage(pageParam)
              if (countAll(page) !== countAll(known.pages[0]!)) return readAll()
              return { pages: [...known.pages, page], pageParams: [...known.pageParams, pageParam] }
            }
          if (!renew || withNextPage) return undefined
          return async () => renew(known, await readPage(query.initialPageParam)) ?? readAll()
        },
      }
    }) as unknown as Options
  return useInfiniteQuery(options, useService('$queryClient'))
}

function useCompletion(conditions: Conditions) {
  const { uid } = useAuthState()
  const mayQuery = usePrivateQueryGate()
  const persistence = persistenceOf(useService('$queryClient'))

  return <Described extends Description>(describe: (uid: string, id: string) => Described) => {
    const id = toValue(conditions.of) ?? ''
    const described = describe(uid.value, id)
    const { staleMinutes = 1, keptMinutes = 30, enabled = true, store, readAgain, ...query } = described
    const hasId = !('of' in conditions) || id !== ''
    return {
      ...query,
      enabled: mayQuery.value && hasId && enabled && (toValue(conditions.enabled) ?? true),
      staleTime: staleMinutes * MINUTE_MS,
      gcTime: keptMinutes * MINUTE_MS,
      meta: { private: true },
      // Lists and transcripts are large: their records are replaced as a whole, never watched one by one.
      shallow: true,
      // A stored copy shows without a connection.
      networkMode: store ? 'offlineFirst' : 'online',
      async persister(
        readAll: (context: QueryFunctionContext) => unknown,
        context: QueryFunctionContext,
        cached: Query,
      ) {
        // The first handshake refetches what is on screen: a restored copy waits for it instead of being read twice.
        if (cached.state.data !== undefined) await findService('$realtime')?.firstHandshake
        const read = readAgain?.(cached, context) ?? readAll
        return store ? persistence[store].persisterFn(read, context, cached) : read(context)
      },
    }
  }
}
