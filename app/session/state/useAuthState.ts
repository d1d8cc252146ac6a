import { type ComputedRef, computed, type ShallowRef } from 'vue'
import { useService } from '@/foundation/runtime/services'
import { isOptimisticIdentityBootEnabled, readLastConfirmedUid } from './optimisticIdentity'
import { classifySession, type SessionSnapshot, type SessionUser } from './sessionSnapshot'

export type AuthStatus = 'loading' | 'unknown' | 'authenticated' | 'anonymous'

export interface AuthState {
  session: Readonly<ShallowRef<SessionSnapshot>>
  user: ComputedRef<SessionUser | undefined>
  /** The signed-in user's id; in the shells also the last one's while the session is still being read. */
  uid: ComputedRef<string>
  status: ComputedRef<AuthStatus>
  isAuthenticated: ComputedRef<boolean>
  canQueryPrivateApi: ComputedRef<boolean>
  isOptimisticIdentity: ComputedRef<boolean>
}

let shared: AuthState | undefined

/** Who is signed in, as everybody in the application sees it. */
export function useAuthState(): AuthState {
  shared ??= createAuthState(useService('$session'))
  return shared
}

function createAuthState(session: Readonly<ShallowRef<SessionSnapshot>>): AuthState {
  const user = computed(() => session.value.data?.user)
  const optimisticUid = computed(() => {
    const state = classifySession(session.value)
    const isOpen = state === 'unsettled' || state === 'errored'
    return isOpen && isOptimisticIdentityBootEnabled() ? readLastConfirmedUid() : ''
  })
  const status = computed<AuthStatus>(() => {
    if (session.value.isPending) return 'loading'
    if (session.value.error) return 'unknown'
    return user.value ? 'authenticated' : 'anonymous'
  })
  const isAuthenticated = computed(() => status.value === 'authenticated')
  return {
    session,
    user,
    uid: computed(() => user.value?.uid ?? optimisticUid.value),
    status,
    isAuthenticated,
    // A failed re-read keeps its user, and that user's queries go on.
    canQueryPrivateApi: computed(() => Boolean(user.value) || optimisticUid.value !== ''),
    isOptimisticIdentity: computed(() => !isAuthenticated.value && optimisticUid.value !== ''),
  }
}
