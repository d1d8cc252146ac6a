import { mayHaveWorked } from '@api/ClientError'
import type { OptimisticUpdate } from '../cache/optimisticChange'

/** Events about our own deletion arrive within this time. Later ones are about something else. */
const NEWS_MS = 60_000

const deletions = new Map<string, number>()

/** True if this client deleted or left the conversation, folder or workspace; then no "access lost" notice shows. */
export const isOwnDeletion = (id: string) => (deletions.get(id) ?? 0) > Date.now()

export function markOwnDeletion(id: string, removal?: OptimisticUpdate): OptimisticUpdate {
  deletions.set(id, Number.POSITIVE_INFINITY)
  const awaitNews = () => deletions.set(id, Date.now() + NEWS_MS)
  return {
    succeed() {
      awaitNews()
      removal?.succeed()
    },
    fail(error) {
      if (mayHaveWorked(error)) awaitNews()
      else deletions.delete(id)
      removal?.fail(error)
    },
  }
}
