import type { Ref } from 'vue'

interface FirstTry {
  isLoading: Readonly<Ref<boolean>>
  isFetched: Readonly<Ref<boolean>>
  failureCount: Readonly<Ref<number>>
}

/**
 * Whether a query's first answer is on its way. What it would move waits for it, but neither for another try after a
 * failure nor for a connection.
 */
export const isFirstTry = ({ isLoading, isFetched, failureCount }: FirstTry) =>
  isLoading.value && !isFetched.value && !failureCount.value
