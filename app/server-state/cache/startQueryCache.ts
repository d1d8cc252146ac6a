import type { RecordKind } from '@api/records'
import { type QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import { pageSettled, runningQueries } from '@/foundation/loading/pageSettled'
import { openChannel } from '@/foundation/runtime/openChannel'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { findService, provideService } from '@/foundation/runtime/services'
import { readLastConfirmedUid } from '@/session/state/optimisticIdentity'
import { changedRecordsOf } from './changedRecords'
import { changeJournalOf } from './changeJournal'
import { persistenceOf } from './persistence'
import { createQueryCache } from './queryCache'
import { createSessionTeardown, type SessionTeardown } from './sessionTeardown'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $queryClient: QueryClient
    $sessionTeardown: SessionTeardown
    /** Takes the kinds of records that a call may have changed. */
    $followChange: (kinds: readonly RecordKind[]) => void
  }
}

const DAY_MS = 86_400_000

function deleteOldCopies(queryClient: QueryClient) {
  const owner = readLastConfirmedUid()
  for (const persister of Object.values(persistenceOf(queryClient))) void persister.garbageCollect(owner)
}

/** Not every change has an event, so this browser's other windows hear of it from here. */
function followChanges(queryClient: QueryClient) {
  const { mark } = changedRecordsOf(queryClient)
  const windows = openChannel('ombrix:changed-records')
  windows.onmessage = ({ data }) => mark(data)
  return (kinds: readonly RecordKind[]) => {
    mark(kinds, 0)
    windows.postMessage(kinds)
  }
}

export const startQueryCache: StartStep = ({ app }) => {
  const queryClient = createQueryCache(() => findService('$accessLossReconciler'))
  changeJournalOf(queryClient)
  queryClient.getQueryCache().subscribe(({ type }) => {
    if (type === 'updated' || type === 'removed') runningQueries.value = queryClient.isFetching()
  })
  app.use(VueQueryPlugin, { queryClient })
  // It reads all copies. The first page waits for its own.
  void pageSettled().then(() => deleteOldCopies(queryClient))
  setInterval(deleteOldCopies, DAY_MS, queryClient)
  provideService('$queryClient', queryClient)
  provideService('$followChange', followChanges(queryClient))
  provideService('$sessionTeardown', createSessionTeardown(queryClient, persistenceOf(queryClient)))
}
