import type { Anticipation } from '../cache/anticipateChange'

/** News of a deletion come soon after it; later the person may be told that they lost something again. */
const NEWS_MS = 60_000

const deletions = new Map<string, number>()

/** Whether the conversation, folder or workspace was deleted or left from here: then its end is no news. */
export const isOwnDeletion = (id: string) => (deletions.get(id) ?? 0) > Date.now()

export function markOwnDeletion(id: string, removal?: Anticipation): Anticipation {
  deletions.set(id, Number.POSITIVE_INFINITY)
  return {
    succeed() {
      deletions.set(id, Date.now() + NEWS_MS)
      removal?.succeed()
    },
    fail() {
      deletions.delete(id)
      removal?.fail()
    },
  }
}
