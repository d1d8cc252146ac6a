import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { changeJournalOf } from './changeJournal'
import { readAgain } from './readAgain'

/** Changes every cached query under the key, and the responses of running requests. */
export function write<Data>(
  queryClient: QueryClient,
  uid: string,
  queryKey: QueryKey,
  apply: (data: Data) => Data,
) {
  changeJournalOf(queryClient).write<Data>({ uid, concerns: queryKey, apply })
}

/** Reads again what a screen shows, and the rest when it is next shown. */
export function refresh(queryClient: QueryClient, queryKey: QueryKey) {
  void readAgain(queryClient, { queryKey })
}

export function markStale(queryClient: QueryClient, queryKey: QueryKey) {
  void queryClient.invalidateQueries({ queryKey, refetchType: 'none' })
}
