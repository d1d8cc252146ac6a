import { type ComputedRef, computed, type ShallowRef } from 'vue'
import { useService } from '@/foundation/runtime/services'
import { isOptimisticIdentityBootEnabled, readLastConfirmedUid } from './optimisticIdentity'
import { classifySession, type SessionSnapshot, type SessionUser } from './sessionSnapshot'

export type AuthStatus = 'loading' | 'unknown' | 'authenticated' | 'anonymous'

export interface AuthState {
  session: Readonly<ShallowRef<SessionSnapshot>>
  user: ComputedRef<SessionUser | undefined>
  /** The signed-in user's id. In shells, the last user's id while the session is loading. */
  uid: ComputedRef<string>
  status: ComputedRef<AuthStatus>
  isAuthenticated: ComputedRef<boolean>
  canQueryPrivateApi: ComputedRef<boolean>
  isOptimisticIdentity: ComputedRef<boolean>
}

let shared: AuthState | undefined

/** The shared auth state. */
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
  const status = computed<AuthStatus>((before) => {
    // A visitor stays one while the session is read again, as at each return to the window.
    if (session.value.isPending) return before === 'anonymous' ? before : 'loading'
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
    // A failed session refetch keeps the user, and queries continue.
    canQueryPrivateApi: computed(() => Boolean(user.value) || optimisticUid.value !== ''),
    isOptimisticIdentity: computed(() => !isAuthenticated.value && optimisticUid.value !== ''),
  }
}
