import { type QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import { runningQueries } from '@/foundation/loading/queriesSettled'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { findService, provideService } from '@/foundation/runtime/services'
import { readLastConfirmedUid } from '@/session/state/optimisticIdentity'
import { changeJournalOf } from './changeJournal'
import { persistenceOf } from './persistence'
import { createQueryCache } from './queryCache'
import { createSessionTeardown, type SessionTeardown } from './sessionTeardown'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $queryClient: QueryClient
    $sessionTeardown: SessionTeardown
  }
}

const DAY_MS = 86_400_000

function deleteOldCopies(queryClient: QueryClient) {
  const owner = readLastConfirmedUid()
  for (const persister of Object.values(persistenceOf(queryClient))) void persister.garbageCollect(owner)
}

export const startQueryCache: StartStep = ({ app }) => {
  const queryClient = createQueryCache(() => findService('$accessLossReconciler'))
  changeJournalOf(queryClient)
  queryClient.getQueryCache().subscribe(({ type }) => {
    if (type === 'updated' || type === 'removed') runningQueries.value = queryClient.isFetching()
  })
  app.use(VueQueryPlugin, { queryClient })
  deleteOldCopies(queryClient)
  setInterval(deleteOldCopies, DAY_MS, queryClient)
  provideService('$queryClient', queryClient)
  provideService('$sessionTeardown', createSessionTeardown(queryClient, persistenceOf(queryClient)))
}
