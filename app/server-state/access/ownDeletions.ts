import type { Anticipation } from '../cache/anticipateChange'

const deleting = new Set<string>()

/** Whether the conversation was deleted here: then its end is no news to the person. */
export const isOwnDeletion = (conversationId: string) => deleting.has(conversationId)

/** Marks the deletion as this client's own, unless it is refused. */
export function markOwnDeletion(conversationId: string, removal: Anticipation): Anticipation {
  deleting.add(conversationId)
  return {
    succeed: removal.succeed,
    fail() {
      deleting.delete(conversationId)
      removal.fail()
    },
  }
}
