import { listOf } from '@api/checks'
import { folder } from '@api/recordSchemas'
import type { Folder } from '@api/records'
import { type ReactiveFlag, type ReactiveId, usePrivateQuery } from '../cache/usePrivateQuery'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'

/** The folders of a workspace. */
export function useFoldersQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<Folder[]>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: folderQueryKeys.list(uid, id),
    follows: [],
    read: (api, call) => api.getAllFoldersInWorkspace(id, call),
    store: { in: 'folder', as: listOf(folder) },
  }))
}
