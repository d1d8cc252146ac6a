import { type Check, readLeniently } from '@api/checks'
import {
  hashKey,
  type InfiniteData,
  notifyManager,
  type Query,
  type QueryClient,
  type QueryFunctionContext,
  type QueryKey,
  type QueryState,
} from '@tanstack/vue-query'
import { promiseTimeout } from '@vueuse/core'
import type { EntryDatabase } from './entryDatabase'
import { queriesBeforeRequest } from './readAgain'
import { createWriteGuard, type EntryFilter, matchesEntry } from './writeGuard'

export interface PersistedDomain {
  prefix: string
  buster: string
  all: QueryKey
  byUser: (uid: string) => QueryKey
  persists: (queryKey: QueryKey) => boolean
}

interface StoredEntry {
  state: QueryState
  queryKey: QueryKey
  queryHash: string
  buster: string
}

type QueryFunction = (context: QueryFunctionContext) => unknown

export type QueryPersister = ReturnType<typeof createQueryPersister>

const MAX_AGE_MS = 86_400_000
/** Each restored page costs one refetch. */
const MAX_STORED_PAGES = 3
/** IndexedDB can stall. It holds only copies, so callers wait no longer than this. */
const PATIENCE_MS = 2_000

/** Persists one domain's queries in IndexedDB. Database errors are swallowed. */
export function createQueryPersister(domain: PersistedDomain, database: EntryDatabase) {
  const userPosition = domain.byUser('').length - 1
  const guard = createWriteGuard((queryKey) => queryKey[userPosition])
  const newest = new Map<string, QueryState>()
  let queue: Promise<unknown> = Promise.resolve()
  let patience = PATIENCE_MS

  const entryKey = (queryHash: string) => `${domain.prefix}-${queryHash}`
  const covers = (queryKey: QueryKey) =>
    matchesEntry({ queryKey: domain.all }, { queryKey, data: undefined }) && domain.persists(queryKey)

  async function enqueue<T>(work: (database: EntryDatabase) => Promise<T>): Promise<T | undefined> {
    const result = queue.then(() => work(database)).catch(() => undefined)
    queue = result
    const answered = result.then(() => {
      patience = PATIENCE_MS
      return true
    })
    if (await Promise.race([answered, promiseTimeout(patience)])) return result
    // The next callers don't wait, until it has answered.
    patience = 0
  }

  function parse(text: string): StoredEntry | undefined {
    try {
      const entry: StoredEntry = JSON.parse(text)
      const age = Date.now() - entry.state.dataUpdatedAt
      return entry.buster === domain.buster && age <= MAX_AGE_MS ? entry : undefined
    } catch {
      return undefined
    }
  }

  const refuses = ({ queryKey, state }: Pick<StoredEntry, 'queryKey' | 'state'>) =>
    guard.refuses({ queryKey, data: state.data, dataUpdatedAt: state.dataUpdatedAt })

  function save({ queryKey, queryHash, state }: Pick<Query, 'queryKey' | 'queryHash' | 'state'>) {
    const key = entryKey(queryHash)
    newest.set(key, state)
    return enqueue(async (entries) => {
      // A newer state is already queued.
      if (newest.get(key) !== state) return
      newest.delete(key)
      if (refuses({ queryKey, state })) return
      const stored = { ...state, data: withFirstPages(state.data) }
      await entries.set(key, JSON.stringify({ state: stored, queryKey, queryHash, buster: domain.buster }))
    })
  }

  /** An older release may have stored the copy. */
  const read = (query: Query, schema: Check<unknown>) =>
    enqueue(async (entries) => {
      const key = entryKey(query.queryHash)
      const text = await entries.get(key)
      if (!text) return undefined
      const entry = parse(text)
      if (!entry) await entries.delete(key)
      if (!entry || refuses(entry)) return undefined
      const data = readLeniently(schema, entry.state.data, `the stored ${domain.prefix}`)
      return { data, dataUpdatedAt: entry.state.dataUpdatedAt }
    })

  const deleteWhere = (matches: (entry: StoredEntry) => boolean) =>
    enqueue(async (entries) => {
      for (const [key, text] of await entries.list(`${domain.prefix}-`)) {
        const entry = parse(text)
        if (!entry || matches(entry)) await entries.delete(key)
      }
    }).then(() => undefined)

  async function removeQuery(queryKey: QueryKey) {
    guard.markScope({ queryKey, exact: true })
    await enqueue((entries) => entries.delete(entryKey(hashKey(queryKey))))
  }

  return {
    /** For a query's `persister` option. Needs `networkMode: 'offlineFirst'`. */
    async persisterFn(
      queryFn: QueryFunction,
      context: QueryFunctionContext,
      query: Query,
      schema: Check<unknown>,
    ): Promise<unknown> {
      const persisted = covers(query.queryKey)
      if (persisted && query.state.data === undefined && !query.state.isInvalidated) {
        queriesBeforeRequest.add(query)
        const stored = await read(query, schema)
        queriesBeforeRequest.delete(query)
        if (stored?.data !== undefined) {
          // Vue Query marks restored data as fresh, but events may have been missed since it was stored.
          notifyManager.schedule(() => {
            query.setState({ dataUpdatedAt: stored.dataUpdatedAt, isInvalidated: true })
            void query.fetch().catch(() => undefined)
          })
          return stored.data
        }
      }
      const result = await queryFn(context)
      if (persisted) notifyManager.schedule(() => void save(query))
      return result
    },

    /** Stores the cached state of the matching queries as it is now. */
    async persistQueries(cache: QueryClient, filters: { queryKey: QueryKey; exact?: boolean }) {
      const queries = cache
        .getQueryCache()
        .findAll(filters)
        .filter((query) => query.state.data !== undefined && covers(query.queryKey))
      if (queries.length === 0 && filters.exact && covers(filters.queryKey))
        return removeQuery(filters.queryKey)
      await Promise.all(queries.map(save))
    },

    removeQuery,

    removePersistedQueries(filter: EntryFilter) {
      guard.markScope(filter)
      return deleteWhere(({ queryKey, state }) => matchesEntry(filter, { queryKey, data: state.data }))
    },

    /** Also deletes what others left whose sign-out was cut short, by closing the page for example. */
    garbageCollect: (owner: string) => deleteWhere(({ queryKey }) => queryKey[userPosition] !== owner),

    remove(uid: string) {
      guard.markUser(uid)
      const filter = { queryKey: domain.byUser(uid) }
      return deleteWhere(({ queryKey }) => matchesEntry(filter, { queryKey, data: undefined }))
    },

    clear() {
      guard.markEverybody()
      return deleteWhere(() => true)
    },
  }
}

function withFirstPages(data: unknown) {
  const { pages, pageParams } = (data ?? {}) as Partial<InfiniteData<unknown>>
  if (!pages || !pageParams) return data
  return { pages: pages.slice(0, MAX_STORED_PAGES), pageParams: pageParams.slice(0, MAX_STORED_PAGES) }
}
