import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import { type Concerned, changeJournalOf, isConcerned } from './changeJournal'

/** A change that shows before the service has made it. */
export interface OptimisticUpdate {
  succeed: () => void
  fail: (error?: unknown) => void
}

interface OptimisticChange<Data> {
  uid: string
  conversationId?: string
  concerns: Concerned
  apply: (data: Data, queryKey: QueryKey) => Data
  /** Takes back exactly what was changed, and leaves what others have changed meanwhile. */
  revert: (data: Data, queryKey: QueryKey) => Data
}

export function optimisticChange<Data>(
  queryClient: QueryClient,
  { revert, ...change }: OptimisticChange<Data>,
): OptimisticUpdate {
  const journal = changeJournalOf(queryClient)
  const finish = journal.project<Data>(change)
  return {
    succeed: finish,
    fail() {
      finish()
      journal.write<Data>({ ...change, apply: revert })
      // Several changes in a row may have failed, or the service has made this one after all.
      void queryClient.invalidateQueries({ predicate: ({ queryKey }) => isConcerned(queryKey, change) })
    },
  }
}
