import { mayHaveWorked } from '@api/ClientError'
import type { OptimisticUpdate } from '../cache/optimisticChange'

/** News of a deletion come soon after it; later the person may be told that they lost something again. */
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
