import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { type Concerned, changeJournalOf, isConcerned } from './changeJournal'

export interface OptimisticUpdate {
  succeed: () => void
  fail: (error?: unknown) => void
}

interface OptimisticChange<Data> {
  uid: string
  conversationId?: string
  concerns: Concerned
  apply: (data: Data, queryKey: QueryKey) => Data
  /** Undoes only this change, not what others have changed since. */
  revert: (data: Data, queryKey: QueryKey) => Data
}

export function optimisticChange<Data>(
  queryClient: QueryClient,
  { revert, ...change }: OptimisticChange<Data>,
): OptimisticUpdate {
  const journal = changeJournalOf(queryClient)
  const finish = journal.writeOptimistic<Data>(change)
  return {
    succeed: finish,
    fail() {
      finish()
      journal.write<Data>({ ...change, apply: revert })
      // Several changes in a row may have failed, or the server applied this one without a response.
      void queryClient.invalidateQueries({ predicate: ({ queryKey }) => isConcerned(queryKey, change) })
    },
  }
}
