import { until } from '@vueuse/core'
import { ref } from 'vue'
import { whenIdle } from './whenIdle'

const LONGEST_WAIT_MS = 3_000

/** How many reads are under way. The query cache keeps it up to date. */
export const pendingReads = ref(0)

/** Waits until the page has what it asked for, so that what is needed later doesn't load before it. */
export async function quietMoment() {
  // A page that is just mounting has not asked for anything yet.
  await whenIdle()
  await until(pendingReads).toBe(0, { timeout: LONGEST_WAIT_MS })
  await whenIdle()
}
