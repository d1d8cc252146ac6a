import { seedBrains, seedClientBrains } from '../seeds/seedBrains'
import type { Store } from '../store'

/** The sample Brains in a person's own workspace, and as many empty ones as asked for. */
export function fillBrains(store: Store, { uid, more = 0 }: { uid: string; more?: number }) {
  const workspaceId = store.one<{ id: string }>('SELECT id FROM workspaces WHERE ownerId = ?', uid)!.id
  return store.transaction(() => {
    seedClientBrains(store, { workspaceId, createdBy: uid }, more)
    return { workspaceId, ...seedBrains(store, { workspaceId, createdBy: uid }) }
  })
}
