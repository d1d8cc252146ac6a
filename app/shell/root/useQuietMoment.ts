import { useIsFetching } from '@tanstack/vue-query'
import { until } from '@vueuse/core'
import { whenIdle } from '@/foundation/loading/whenIdle'

/** Waits until the page has what it asked for, so that what is needed later doesn't load before it. */
export function useQuietMoment(): () => Promise<void> {
  const requests = useIsFetching()
  return async () => {
    await until(requests).toBe(0, { timeout: 3000 })
    await whenIdle()
  }
}
