import { seedArchive, seedBrains, seedClientBrains } from '../seeds/seedBrains'
import type { Store } from '../store'

interface Size {
  uid: string
  /** Further empty Brains. */
  more?: number
  /** Entries of one more Brain. */
  archived?: number
}

/** The sample Brains in a person's own workspace, and more if asked for. */
export function fillBrains(store: Store, { uid, more = 0, archived = 0 }: Size) {
  const workspaceId = store.one<{ id: string }>('SELECT id FROM workspaces WHERE ownerId = ?', uid)!.id
  return store.transaction(() => {
    const owner = { workspaceId, createdBy: uid }
    seedClientBrains(store, owner, more)
    const archive = archived ? seedArchive(store, owner, archived) : ''
    return { workspaceId, archive, ...seedBrains(store, owner) }
  })
}
