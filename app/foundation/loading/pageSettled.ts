import { until } from '@vueuse/core'
import { ref } from 'vue'
import { whenIdle } from './whenIdle'

const LONGEST_WAIT_MS = 3_000

/** The number of running queries, updated by the query cache. */
export const runningQueries = ref(0)

/** The number of visible components whose code is still loading. */
export const loadingComponents = ref(0)

/** Resolves once the page has its data and its components, so that prefetching doesn't delay them. */
export async function pageSettled() {
  // A mounting page hasn't started its queries yet.
  await whenIdle()
  await until(() => runningQueries.value + loadingComponents.value).toBe(0, { timeout: LONGEST_WAIT_MS })
  await whenIdle()
}
