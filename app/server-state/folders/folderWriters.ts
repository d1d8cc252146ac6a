import type { FoldersUpdatedEvent } from '@api/events'
import type { Folder } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { write } from '../cache/cacheWriters'
import { persistQueries } from '../cache/persistence'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'

/** Applies a folder event or response. An older copy never replaces a newer one. */
export async function applyFolderChange(
  queryClient: QueryClient,
  uid: string,
  { action, folder }: FoldersUpdatedEvent,
) {
  const list = folderQueryKeys.list(uid, folder.workspaceId)
  const deleted = deletedRecordsOf(queryClient).folders
  if (action === 'DELETED') deleted.add(folder.id)
  write<Folder[]>(queryClient, uid, list, (folders) =>
    deleted.has(folder.id) ? folders.filter(({ id }) => id !== folder.id) : putFolder(folders, folder),
  )
  await persistQueries(queryClient, { queryKey: list, exact: true })
}

function putFolder(folders: Folder[], folder: Folder): Folder[] {
  const index = folders.findIndex(({ id }) => id === folder.id)
  const cached = folders[index]
  if (!cached) return [...folders, folder]
  return Date.parse(folder.updatedAt) < Date.parse(cached.updatedAt) ? folders : folders.with(index, folder)
}
