import { startNotingUploads } from '@/composer/attachments/draftUploads'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { whenIdle } from '@/foundation/loading/whenIdle'
import { startDraftStore } from './draftStore'

let isStarted = false

/** Called by the first composer, since no other page needs the texts. */
export function startTexts() {
  if (isStarted) return
  isStarted = true
  startNotingUploads()
  startDraftStore()
  // It also finds what was lost before it has loaded.
  whenIdle()
    .then(() => loadWithRetry(() => import('./startKeepingTexts')))
    .then(({ startKeepingTexts }) => startKeepingTexts())
    .catch(console.warn)
}
