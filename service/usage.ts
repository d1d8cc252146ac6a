import { randomUUID } from 'node:crypto'
import type { Store } from './store'
import { readWorkspace } from './workspaces'

/** The user who pays, according to the workspace's settings. */
export function payerOf(store: Store, workspaceId: string, uid: string) {
  const { creditUsage, ownerId } = readWorkspace(store, workspaceId)
  return creditUsage === 'OWNER_CREDIT' ? ownerId : uid
}

/** What a question costs here is invented: the longer, the dearer. */
export function recordUsage(
  store: Store,
  userId: string,
  modelName: string,
  length: number,
  at = new Date(),
) {
  const usedStars = 2 + Math.ceil(length / 200)
  store.insert('usages', {
    id: randomUUID(),
    userId,
    featureName: modelName,
    usedStars,
    createdAt: at.toISOString(),
  })
}
