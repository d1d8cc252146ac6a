import type { OmbrixClient } from '@api/client'
import type { Folder } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { fieldChange } from '../cache/fieldChange'
import { optimisticChange } from '../cache/optimisticChange'
import { persistQueries } from '../cache/persistence'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { markOwnDeletion } from '../removal/ownDeletions'
import { applyFolderChange } from './folderWriters'

type NewFolder = Parameters<OmbrixClient['createFolder']>[0]

interface FolderId {
  folderId: string
  workspaceId: string
}

interface FolderUpdate extends FolderId {
  data: Partial<Pick<Folder, 'name' | 'iconName' | 'iconColor'>>
}

export function useCreateFolderMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<NewFolder, Folder>({
    request: (api, folder) => api.createFolder(folder),
    succeed: (uid, folder) => applyFolderChange(queryClient, uid, { action: 'CREATED', folder }),
  })
}

export function useUpdateFolderMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<FolderUpdate>({
    scope: { id: 'folder-changes' },
    request: (api, { folderId, data }) => api.updateFolder(folderId, data),
    optimistic(uid, { folderId, workspaceId, data }) {
      const queryKey = folderQueryKeys.list(uid, workspaceId)
      const previous = queryClient.getQueryData<Folder[]>(queryKey)?.find(({ id }) => id === folderId)
      const { apply, revert } = fieldChange<Folder>(data, previous)
      const change = (write: (folder: Folder) => Folder) => (folders: Folder[]) =>
        folders.map((folder) => (folder.id === folderId ? write(folder) : folder))
      return optimisticChange<Folder[]>(queryClient, {
        uid,
        concerns: queryKey,
        apply: change(apply),
        revert: change(revert),
      })
    },
    succeed: (uid, _, { workspaceId }) =>
      persistQueries(queryClient, { queryKey: folderQueryKeys.list(uid, workspaceId), exact: true }),
  })
}

/** Deletes the folder and the conversations in it. */
export function useDeleteFolderMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<FolderId>({
    request: (api, { folderId }) => api.deleteFolder(folderId),
    optimistic(uid, { folderId, workspaceId }) {
      const queryKey = folderQueryKeys.list(uid, workspaceId)
      const folders = queryClient.getQueryData<Folder[]>(queryKey) ?? []
      const index = folders.findIndex(({ id }) => id === folderId)
      const folder = folders[index]
      const isGone = () => deletedRecordsOf(queryClient).folders.has(folderId)
      const removal = optimisticChange<Folder[]>(queryClient, {
        uid,
        concerns: queryKey,
        apply: (others) => others.filter(({ id }) => id !== folderId),
        revert: (others) =>
          !folder || isGone() || others.some(({ id }) => id === folderId)
            ? others
            : others.toSpliced(index, 0, folder),
      })
      return markOwnDeletion(folderId, removal)
    },
    succeed(uid, _, { folderId, workspaceId }) {
      deletedRecordsOf(queryClient).folders.add(folderId)
      return persistQueries(queryClient, {
        queryKey: folderQueryKeys.list(uid, workspaceId),
        exact: true,
      })
    },
  })
}
