import type { FoldersUpdatedEvent } from '../api/events'
import type { Folder } from '../api/records'
import { ServiceError, type Services } from './route'
import type { Store } from './store'
import { memberIds } from './workspaces'

export const readFolders = (store: Store, workspaceId: string) =>
  store.all<Folder>('SELECT * FROM folders WHERE workspaceId = ? ORDER BY createdAt', workspaceId)

export function findFolder(store: Store, id: string): Folder {
  const row = store.one<Folder>('SELECT * FROM folders WHERE id = ?', id)
  if (!row) throw new ServiceError(404, 'FOLDER_NOT_FOUND')
  const { workspaceId, name, iconName, iconColor, createdAt, updatedAt } = row
  return { id, workspaceId, name, iconName, iconColor, createdAt, updatedAt }
}

export function tellFolder(
  { store, realtime }: Services,
  action: FoldersUpdatedEvent['action'],
  folder: Folder,
) {
  realtime.tell(memberIds(store, folder.workspaceId), 'folders:updated', { action, folder })
}
