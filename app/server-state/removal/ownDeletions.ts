import { mayHaveWorked } from '@api/ClientError'
import { openChannel } from '@/foundation/runtime/openChannel'
import type { OptimisticUpdate } from '../cache/optimisticChange'

/** Events about our own deletion arrive within this time. Later ones are about something else. */
const NEWS_MS = 60_000

const deletions = new Map<string, number>()

/** This browser's other windows get the same events. */
const windows = openChannel('ombrix:own-deletions')
windows.onmessage = ({ data: [id, until] }) => deletions.set(id, until)

function expectNews(id: string, until = Date.now() + NEWS_MS) {
  deletions.set(id, until)
  windows.postMessage([id, until])
}

/** True if this browser deleted or left the conversation, folder or workspace; then no "access lost" notice shows. */
export const isOwnDeletion = (id: string) => (deletions.get(id) ?? 0) > Date.now()

export function markOwnDeletion(id: string, removal?: OptimisticUpdate): OptimisticUpdate {
  expectNews(id)
  return {
    succeed() {
      expectNews(id)
      removal?.succeed()
    },
    fail(error) {
      expectNews(id, mayHaveWorked(error) ? undefined : 0)
      removal?.fail(error)
    },
  }
}
