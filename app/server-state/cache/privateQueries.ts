import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useAuthState } from '@/session/state/useAuthState'

/** Lets async code check whether its user and connection are still current. */
export interface CurrencyToken {
  isCurrent: () => boolean
}

/** Whether a query of the signed-in person's data may run: `enabled: usePrivateQueryGate(() => isOpen.value)`. */
export function usePrivateQueryGate(enabled: MaybeRefOrGetter<boolean> = true) {
  const { uid, canQueryPrivateApi } = useAuthState()
  return computed(() => canQueryPrivateApi.value && uid.value !== '' && toValue(enabled))
}
