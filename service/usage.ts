import { randomUUID } from 'node:crypto'
import type { Store } from './store'
import { readWorkspace } from './workspaces'

/** Workspaces say who pays for what members ask. */
export function payerOf(store: Store, workspaceId: string, uid: string) {
  const { creditUsage, ownerId } = readWorkspace(store, workspaceId)
  return creditUsage === 'OWNER_CREDIT' ? ownerId : uid
}

/** What a question costs here is invented: the longer, the dearer. */
export function recordUsage(
  store: Store,
  userId: string,
  featureName: string,
  length: number,
  at = new Date(),
) {
  const usedStars = 2 + Math.ceil(length / 200)
  store.insert('usages', { id: randomUUID(), userId, featureName, usedStars, createdAt: at.toISOString() })
}
