import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { whenIdle } from '@/foundation/loading/whenIdle'

let isStarted = false

/** Called by the first composer, since no other page needs the texts. */
export function startTexts() {
  if (isStarted) return
  isStarted = true
  // It also finds what was lost before it has loaded.
  whenIdle()
    .then(() => loadWithRetry(() => import('./findLostPlaces')))
    .then(({ findLostPlaces }) => findLostPlaces())
    .catch(console.warn)
}
