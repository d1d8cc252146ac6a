import { ref, shallowRef } from 'vue'
import { type AuthControllerError, toAuthControllerError } from './authErrors'

/** Runs one auth request at a time and exposes its error instead of throwing. */
export function useAuthAction() {
  const pending = ref(false)
  const error = shallowRef<AuthControllerError>()
  const succeeded = ref(false)

  async function run<T>(operation: () => Promise<T>): Promise<T | undefined> {
    pending.value = true
    error.value = undefined
    succeeded.value = false
    try {
      const result = await operation()
      succeeded.value = true
      return result
    } catch (failure) {
      error.value = toAuthControllerError(failure)
      return undefined
    } finally {
      pending.value = false
    }
  }

  return { pending, error, succeeded, run }
}
