import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { changeJournalOf } from './changeJournal'

/** Changes every cached query under the key, and the responses of running requests. */
export function write<Data>(
  queryClient: QueryClient,
  uid: string,
  queryKey: QueryKey,
  apply: (data: Data) => Data,
) {
  changeJournalOf(queryClient).write<Data>({ uid, concerns: queryKey, apply })
}
