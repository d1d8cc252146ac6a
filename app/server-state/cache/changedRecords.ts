import type { RecordKind } from '@api/records'
import { focusManager, type Query, type QueryClient } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'

/** One change often comes as several events. */
const BURST_MS = 100
/** The pause between two reads while others keep changing records. */
const REST_MS = 2_000

export const changedRecordsOf = memoizeByObject(createChangedRecords)

/** Marks queries that follow changed records as stale, and reads again those on screen. */
function createChangedRecords(queryClient: QueryClient) {
  const cache = queryClient.getQueryCache()
  /** Their running requests may have begun before a change. */
  const overtaken = new WeakSet<Query>()
  const timers = new WeakMap<Query, ReturnType<typeof setTimeout>>()
  const lastRead = new WeakMap<Query, number>()

  /** `delayMs`: 0 for the user's own change. */
  function mark(kinds: readonly RecordKind[], delayMs?: number) {
    if (!kinds.length) return
    for (const query of cache.getAll()) {
      const follows = query.meta?.follows as readonly RecordKind[] | undefined
      if (!follows?.some((kind) => kinds.includes(kind))) continue
      if (query.state.fetchStatus !== 'idle') overtaken.add(query)
      else if (query.isFetched()) markStale(query, delayMs)
    }
  }

  function markStale(query: Query, delayMs?: number) {
    query.invalidate()
    if (!query.isActive() || (timers.has(query) && delayMs === undefined)) return
    clearTimeout(timers.get(query))
    const restMs = (lastRead.get(query) ?? 0) + REST_MS - Date.now()
    timers.set(query, setTimeout(read, delayMs ?? Math.max(BURST_MS, restMs), query))
  }

  function read(query: Query) {
    timers.delete(query)
    // A hidden window reads when it is shown.
    if (!query.state.isInvalidated || !query.isActive() || !focusManager.isFocused()) return
    lastRead.set(query, Date.now())
    query.fetch().catch(() => {})
  }

  cache.subscribe((event) => {
    if (event.type !== 'updated') return
    const { query, action } = event
    if (action.type === 'fetch') overtaken.delete(query)
    if (query.state.fetchStatus === 'idle' && overtaken.delete(query)) markStale(query)
  })

  return { mark }
}
