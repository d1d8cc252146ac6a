import { until } from '@vueuse/core'
import { ref } from 'vue'
import { whenIdle } from './whenIdle'

const LONGEST_WAIT_MS = 3_000

/** The number of running queries, updated by the query cache. */
export const runningQueries = ref(0)

/** Resolves once no queries are running, so that prefetching doesn't delay them. */
export async function queriesSettled() {
  // A mounting page hasn't started its queries yet.
  await whenIdle()
  await until(runningQueries).toBe(0, { timeout: LONGEST_WAIT_MS })
  await whenIdle()
}
