import { partialMatchKey, type Query, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'

/** A query key prefix, or a function that selects query keys. */
export type Concerned = QueryKey | ((queryKey: QueryKey) => boolean)

interface CacheChange<Data = unknown> {
  uid: string
  conversationId?: string
  concerns: Concerned
  apply: (data: Data, queryKey: QueryKey) => Data
  /** How long server responses may still lack the change. Requests started in this time are patched too. */
  lagMs?: number
  /** True if a response already contains the change, which ends the lag. */
  isShownBy?: (data: Data, queryKey: QueryKey) => boolean
}

interface Entry extends CacheChange {
  /** Responses to requests started at an earlier step may lack the change. */
  seenFromStep: number
  expiresAt: number
}

/** One journal per query client. Create it before the first query runs. */
export const changeJournalOf = memoizeByObject(createChangeJournal)

/** Patches cached data, and patches again any response whose request began before the change. */
function createChangeJournal(queryClient: QueryClient) {
  const entries = new Set<Entry>()
  const fetches = new Map<string, Reading>()
  const readings = new Set<Reading>()
  /** Counts the changes. */
  let step = 0

  interface Reading {
    queryKey: QueryKey
    since: number
  }

  function write<Data>(change: CacheChange<Data>) {
    enter(change as CacheChange, ++step)
  }

  /** Optimistic version of `write`. Call the returned function when the request has settled. */
  function writeOptimistic<Data>(change: CacheChange<Data>): () => void {
    const entry = enter(change as CacheChange, Number.POSITIVE_INFINITY)
    return () => {
      entry.seenFromStep = ++step
      tidy()
    }
  }

  function enter(change: CacheChange, seenFromStep: number): Entry {
    const entry = { ...change, seenFromStep, expiresAt: Date.now() + (change.lagMs ?? 0) }
    entries.add(entry)
    for (const query of queryClient.getQueryCache().getAll()) {
      if (isConcerned(query.queryKey, change)) writeData(query, (data) => change.apply(data, query.queryKey))
    }
    tidy()
    return entry
  }

  function beginReading(queryKey: QueryKey): Reading {
    const reading = { queryKey, since: step }
    readings.add(reading)
    return reading
  }

  /** Returns a function that applies the missed changes to the response. */
  function endReading(reading: Reading) {
    readings.delete(reading)
    const { queryKey, since } = reading
    const missed = [...entries].filter(
      (entry) => (entry.seenFromStep > since || entry.expiresAt > Date.now()) && isConcerned(queryKey, entry),
    )
    tidy()
    return <Data>(data: Data) =>
      missed.reduce<unknown>((changed, entry) => {
        const isCaughtUp = entry.seenFromStep <= since && entry.isShownBy?.(changed, queryKey)
        if (isCaughtUp) entry.expiresAt = 0
        return isCaughtUp ? changed : entry.apply(changed, queryKey)
      }, data) as Data
  }

  /** `onlyLag`: only changes kept because server lists lag. */
  function forget(filter: { uid?: string; conversationId?: string; onlyLag?: boolean }) {
    for (const entry of entries) {
      const isMeant =
        (filter.uid ?? entry.uid) === entry.uid &&
        (filter.conversationId ?? entry.conversationId) === entry.conversationId &&
        (!filter.onlyLag || entry.lagMs !== undefined)
      if (isMeant) entries.delete(entry)
    }
  }

  function tidy() {
    const oldest = Math.min(step, ...[...readings].map(({ since }) => since))
    for (const entry of entries) {
      if (entry.seenFromStep <= oldest && entry.expiresAt <= Date.now()) entries.delete(entry)
    }
  }

  queryClient.getQueryCache().subscribe((event) => {
    const { query } = event
    const action = event.type === 'updated' ? event.action : undefined
    const begins = action?.type === 'fetch'
    const succeeds = action?.type === 'success' && !action.manual
    if (!begins && !succeeds && action?.type !== 'error' && event.type !== 'removed') return
    const reading = fetches.get(query.queryHash)
    fetches.delete(query.queryHash)
    const catchUp = reading && endReading(reading)
    if (catchUp && succeeds) writeData(query, catchUp)
    if (begins) fetches.set(query.queryHash, beginReading(query.queryKey))
  })

  return { write, writeOptimistic, beginReading, endReading, forget }
}

export const isConcerned = (queryKey: QueryKey, { concerns }: { concerns: Concerned }) =>
  typeof concerns === 'function' ? concerns(queryKey) : partialMatchKey(queryKey, concerns)

/** Keeps `dataUpdatedAt`, so that patched data still goes stale when it was due. */
function writeData(query: Query, change: (data: unknown) => unknown) {
  const { data, dataUpdatedAt, isInvalidated } = query.state
  if (data === undefined) return
  const changed = change(data)
  if (changed === undefined || changed === data) return
  query.setData(changed, { updatedAt: dataUpdatedAt, manual: true })
  if (isInvalidated) query.invalidate()
}
