export interface SessionUser {
  uid: string
  name: string
  email: string
  emailVerified?: boolean
  image?: string | null
  locale?: string | null
  createdAt: Date | string
}

export interface SessionSnapshot {
  data: { user: SessionUser } | null
  error: { status?: number; statusCode?: number; code?: string; message?: string; statusText?: string } | null
  isPending: boolean
  isRefetching: boolean
  refetch: () => Promise<void>
}

export type SessionSettleState = 'unsettled' | 'errored' | 'present' | 'absent'

export function classifySession(
  snapshot: Pick<SessionSnapshot, 'data' | 'error' | 'isPending' | 'isRefetching'>,
) {
  if (snapshot.isPending || snapshot.isRefetching) return 'unsettled'
  if (snapshot.error) return 'errored'
  return snapshot.data ? 'present' : 'absent'
}

/** The user's id, '' when signed out, null while loading. */
export function settledUidOf(
  snapshot: Pick<SessionSnapshot, 'data' | 'error' | 'isPending' | 'isRefetching'>,
) {
  const state = classifySession(snapshot)
  return state === 'present' || state === 'absent' ? (snapshot.data?.user.uid ?? '') : null
}

const SESSION_SETTLE_TIMEOUT_MS = 2000

interface SessionStore {
  subscribe: (listener: (snapshot: SessionSnapshot) => void) => () => void
}

/** Resolves when the session is signed out or failed, or after the time limit. */
export function waitForSessionSettled(store: SessionStore, limitMs = SESSION_SETTLE_TIMEOUT_MS) {
  return new Promise<SessionSettleState>((resolve) => {
    let last: SessionSettleState = 'unsettled'
    let stop: (() => void) | undefined
    let finished = false
    const finish = () => {
      finished = true
      clearTimeout(timer)
      stop?.()
      resolve(last)
    }
    const timer = setTimeout(finish, limitMs)
    stop = store.subscribe((snapshot) => {
      if (finished) return
      last = classifySession(snapshot)
      if (last === 'absent' || last === 'errored') finish()
    })
    if (finished) stop()
  })
}
