import { anything, type Check, listOf, record, where } from '@api/checks'
import type { CallOptions, OmbrixClient } from '@api/client'
import type { RecordKind } from '@api/records'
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
import type { OptionalId } from '../query-keys/queryKeyParts'
import { changeJournalOf } from './changeJournal'
import { type Persistence, persistenceOf } from './persistence'
import { isTemporary } from './queryRetryPolicy'
import { type Paging, planReread } from './rereadPages'

export const MINUTE_MS = 60_000
const READ_AGAIN_MS = 15_000

export type ReactiveId = MaybeRefOrGetter<OptionalId>
export type ReactiveFlag = MaybeRefOrGetter<boolean>

interface Conditions {
  /** The query is disabled until the id is known. */
  of?: ReactiveId
  enabled?: ReactiveFlag
}

interface Description {
  queryKey: QueryKey
  /**
   * The kinds of records whose changes make the data stale. Leave out those whose every change is written
   * into the cache.
   */
  follows: readonly RecordKind[]
  enabled?: boolean
  /** `staleTime`, in minutes. */
  staleMinutes?: number
  /** The store that persists the data, and the schema by which its copies are read. */
  store?: { in: keyof Persistence; as: Check<unknown> }
  /** A cheaper refetch for cached data. Undefined: read as for the first time. */
  refetchWith?: (query: Query, call: CallOptions) => (() => Promise<unknown>) | undefined
}

interface SingleQuery<Data> extends Description {
  store?: { in: keyof Persistence; as: Check<Data> }
  read: (api: OmbrixClient, call: CallOptions) => Promise<Data>
  /** Milliseconds until the next poll, while the page is visible. */
  refetchInterval?: (query: Query<Data>) => number | false
  initialData?: () => Data | undefined
  initialDataUpdatedAt?: number
  /** Keeps showing the previous data while a key loads that differs only in its last part. */
  keepsPreviousData?: boolean
}

interface PagedQuery<Page, PageParam> extends Description, Paging<Page, PageParam> {
  store?: { in: keyof Persistence; as: Check<Page> }
  read: (api: OmbrixClient, page: PageParam, call: CallOptions) => Promise<Page>
}

/**
 * Queries data of the signed-in user. `describe` runs again when a reactive value in it changes. Read
 * request parameters there, not in `read`, so that they always match the query key.
 */
export function usePrivateQuery<Data>(
  conditions: Conditions,
  describe: (uid: string, id: string) => SingleQuery<Data>,
): UseQueryReturnType<Data, Error> & {
  /** Reads at once instead of waiting for a connection, and without trying again. */
  readNow: () => Promise<Data>
} {
  const api = useService('$api')
  const queryClient = useService('$queryClient')
  const { uid } = useAuthState()
  const withDefaults = usePrivateDefaults(conditions)
  const options = () =>
    withDefaults((uid, id) => {
      const { read, keepsPreviousData, ...query } = describe(uid, id)
      return {
        ...query,
        queryFn: ({ signal }: CallOptions) => read(api, { signal }),
        placeholderData: (previous: Data | undefined, { queryKey = [] }: Partial<Query> = {}) =>
          keepsPreviousData && partialMatchKey(queryKey, query.queryKey.slice(0, -1)) ? previous : undefined,
      }
    }) as UseQueryOptions<Data>
  return {
    ...useQuery(options, queryClient),
    async readNow() {
      const { queryKey, read } = describe(uid.value, toValue(conditions.of) ?? '')
      const journal = changeJournalOf(queryClient)
      const reading = journal.beginReading(queryKey)
      const response = read(api, {})
      await Promise.allSettled([response])
      // It may lack a change that is still being saved.
      const catchUp = journal.endReading(reading)
      const data = catchUp(await response)
      await queryClient.cancelQueries({ queryKey, exact: true })
      const mayBeOld = queryClient.getQueryState(queryKey)?.isInvalidated
      queryClient.setQueryData<unknown>(queryKey, data)
      if (mayBeOld) void queryClient.invalidateQueries({ queryKey, exact: true })
      return data
    },
  }
}

/** Queries whose next page has been asked for. A refetch that replaces the request reads that page too. */
const nextPageAwaited = new WeakSet<Query>()

export function usePrivatePages<Page, PageParam>(
  conditions: Conditions,
  describe: (uid: string, id: string) => PagedQuery<Page, PageParam>,
): UseInfiniteQueryReturnType<InfiniteData<Page, PageParam>, Error> {
  type Options = UseInfiniteQueryOptions<Page, Error, InfiniteData<Page, PageParam>, QueryKey, PageParam>
  const api = useService('$api')
  const withDefaults = usePrivateDefaults(conditions)
  const options = () =>
    withDefaults((uid, id) => {
      const described = describe(uid, id)
      const { read, store, ...query } = described
      return {
        ...query,
        store: store && { ...store, as: pagesOf(store.as) },
        queryFn: ({ signal, pageParam }: CallOptions & { pageParam: PageParam }) =>
          read(api, pageParam, { signal }),
        refetchWith: (cached: Query, call: CallOptions) =>
          planReread(cached, (page: PageParam) => read(api, page, call), described, {
            withNextPage: nextPageAwaited.has(cached),
          }),
      }
    }) as unknown as Options
  return useInfiniteQuery(options, useService('$queryClient'))
}

const pagesOf = (page: Check<unknown>) =>
  where(
    record({ pages: listOf(page), pageParams: listOf(anything) }),
    ({ pages, pageParams }) => pages.length === pageParams.length,
  )

function usePrivateDefaults(conditions: Conditions) {
  const { uid, canQueryPrivateApi } = useAuthState()
  const persistence = persistenceOf(useService('$queryClient'))

  return <Described extends Description>(describe: (uid: string, id: string) => Described) => {
    const id = toValue(conditions.of) ?? ''
    const described = describe(uid.value, id)
    const { follows, staleMinutes = 1, enabled = true, store, refetchWith, ...query } = described
    const hasId = !('of' in conditions) || id !== ''
    return {
      // What is on screen is known to be old: an event may have asked for the read, and none will again.
      // A failed next page waits for the user instead.
      refetchInterval: ({ state }: Query) =>
        state.status === 'error' &&
        state.data !== undefined &&
        !state.fetchMeta?.fetchMore &&
        isTemporary(state.error)
          ? READ_AGAIN_MS
          : false,
      ...query,
      enabled:
        canQueryPrivateApi.value &&
        uid.value !== '' &&
        hasId &&
        enabled &&
        (toValue(conditions.enabled) ?? true),
      staleTime: staleMinutes * MINUTE_MS,
      gcTime: 30 * MINUTE_MS,
      meta: { private: true, follows },
      // Lists are large, and records are only ever replaced as a whole.
      shallow: true,
      // Restores the stored copy also without a connection.
      networkMode: store ? 'offlineFirst' : 'online',
      async persister(
        readAll: (context: QueryFunctionContext) => unknown,
        context: QueryFunctionContext,
        cached: Query,
      ) {
        // The first handshake refetches active queries. Waiting for it avoids fetching restored data twice.
        if (cached.state.data !== undefined) await findService('$realtime')?.firstHandshake
        if (cached.state.fetchMeta?.fetchMore) nextPageAwaited.add(cached)
        try {
          const read = refetchWith?.(cached, context) ?? readAll
          return await (store
            ? persistence[store.in].persisterFn(read, context, cached, store.as)
            : read(context))
        } finally {
          if (!context.signal.aborted) nextPageAwaited.delete(cached)
        }
      },
    }
  }
}
