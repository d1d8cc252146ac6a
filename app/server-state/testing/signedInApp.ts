import type { OmbrixClient } from '@api/client'
import { QueryClient } from '@tanstack/vue-query'
import { effectScope, shallowRef } from 'vue'
import { provideService } from '@/foundation/runtime/services'
import type { SessionSnapshot } from '@/session/state/sessionSnapshot'
import { createAccessLossReconciler } from '../access/accessLossReconciler'
import { changeJournalOf } from '../cache/changeJournal'

/** Provides the services that server state needs, with `sara` signed in. */
export function startSignedInApp() {
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  changeJournalOf(queryClient)
  const leaveConversation = { times: 0 }
  const accessLoss = createAccessLossReconciler({
    queryClient,
    leaveConversation: () => leaveConversation.times++,
  })
  provideService('$queryClient', queryClient)
  provideService('$accessLossReconciler', accessLoss)
  provideService('$session', session)
  signIn('sara')
  return { queryClient, accessLoss, leaveConversation }
}

const session = shallowRef<SessionSnapshot>(snapshotOf('sara'))

export function signIn(uid: string) {
  session.value = snapshotOf(uid)
}

function snapshotOf(uid: string): SessionSnapshot {
  const user = { uid, name: uid, email: `${uid}@example.com`, createdAt: '2026-01-01T00:00:00Z' }
  return { data: { user }, error: null, isPending: false, isRefetching: false, refetch: async () => {} }
}

/** Mocks API methods. Each call adds an entry to resolve or reject. */
export function mockApi(...names: (keyof OmbrixClient)[]) {
  type Settle = (value?: unknown) => Promise<void>
  const calls: { resolve: Settle; reject: Settle; sent: unknown[] }[] = []
  const call = (...sent: unknown[]) =>
    new Promise((resolve, reject) => {
      const then = (settle: (value: unknown) => void) => (value?: unknown) => {
        settle(value)
        return soon()
      }
      calls.push({ resolve: then(resolve), reject: then(reject), sent })
    })
  provideService('$api', Object.fromEntries(names.map((name) => [name, call])) as unknown as OmbrixClient)
  return calls
}

/** Resolves in the next task. */
export const soon = () => new Promise<void>((done) => setTimeout(done))

/** Runs a composable outside of a component. */
export function use<Result>(composable: () => Result): Result {
  return effectScope(true).run(composable)!
}
