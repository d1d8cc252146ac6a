import type { Query, QueryClient } from '@tanstack/vue-query'
import { messageQueryKeys, parseMessageQueryKey } from '../messageQueryKeys'
import type { MessageHistory } from './historyPages'

export type HistoryChange = (history: MessageHistory) => MessageHistory

interface Reading {
  queryHash: string
  changes: HistoryChange[]
}

interface Standing {
  conversationId: string
  change: HistoryChange
}

type HistoryJournal = ReturnType<typeof createHistoryJournal>

const journals = new WeakMap<QueryClient, HistoryJournal>()

/** Every cached history of the conversation, whatever its scope. */
export function historiesOf(queryClient: QueryClient, uid: string, conversationId: string) {
  return queryClient.getQueryCache().findAll({
    queryKey: messageQueryKeys.histories(uid),
    predicate: ({ queryKey }) => parseMessageQueryKey(queryKey)?.conversationId === conversationId,
  })
}

/** Writes to the conversation's cached histories, and to what is being read for them right now. */
export function changeHistories(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
  change: HistoryChange,
) {
  const journal = journalOf(queryClient)
  for (const query of historiesOf(queryClient, uid, conversationId)) {
    journal.note(query.queryHash, change)
    writeHistory(query, change)
  }
}

/** A patched history is no fresher than before: it is still read again when it was due. */
export function writeHistory(query: Query, change: HistoryChange) {
  const { data, dataUpdatedAt, isInvalidated } = query.state
  if (data === undefined) return
  const changed = change(data as MessageHistory)
  if (changed === data) return
  query.setData(changed, { updatedAt: dataUpdatedAt, manual: true })
  if (isInvalidated) query.invalidate()
}

/** The same for a change that the service must still carry out. Returns what ends its standing. */
export function projectOntoHistories(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
  change: HistoryChange,
): () => void {
  const withdraw = journalOf(queryClient).stand({ conversationId, change })
  changeHistories(queryClient, uid, conversationId, change)
  return withdraw
}

export function journalOf(queryClient: QueryClient): HistoryJournal {
  let journal = journals.get(queryClient)
  if (!journal) {
    journal = createHistoryJournal(queryClient)
    journals.set(queryClient, journal)
  }
  return journal
}

/**
 * An answer that was under way when something changed knows nothing of the change. The journal makes it again
 * on top of the answer. It must exist before the first history is read.
 */
function createHistoryJournal(queryClient: QueryClient) {
  const readings = new Set<Reading>()
  const standing = new Set<Standing>()
  const fetches = new Map<string, () => HistoryChange>()

  /** Returns what ends the reading: the changes since its beginning, as one. */
  function beginReading(queryHash: string, conversationId: string): () => HistoryChange {
    const unconfirmed = [...standing].filter((entry) => entry.conversationId === conversationId)
    const reading: Reading = { queryHash, changes: unconfirmed.map(({ change }) => change) }
    readings.add(reading)
    return () => {
      readings.delete(reading)
      return (history) => reading.changes.reduce((changed, change) => change(changed), history)
    }
  }

  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return
    const { queryHash, queryKey } = event.query
    const { action } = event
    const conversationId = parseMessageQueryKey(queryKey)?.conversationId
    if (!conversationId || !['fetch', 'success', 'error'].includes(action.type)) return
    if (action.type === 'success' && action.manual) return
    const catchUp = fetches.get(queryHash)?.()
    fetches.delete(queryHash)
    if (action.type === 'fetch') fetches.set(queryHash, beginReading(queryHash, conversationId))
    if (action.type === 'success' && catchUp) writeHistory(event.query, catchUp)
  })

  return {
    beginReading,
    note(queryHash: string, change: HistoryChange) {
      for (const reading of readings) if (reading.queryHash === queryHash) reading.changes.push(change)
    },
    stand(entry: Standing) {
      standing.add(entry)
      return () => {
        standing.delete(entry)
      }
    },
  }
}
