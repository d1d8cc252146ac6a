import { listOf } from '../checks'
import { change, operation } from '../operation'
import { folder } from '../recordSchemas'
import type { Folder } from '../records'

type FolderFields = Pick<Folder, 'name' | 'iconName' | 'iconColor'>

export const folderOperations = {
  getAllFoldersInWorkspace: operation(listOf(folder))(
    'GET',
    '/workspaces/:workspaceId/folders',
    (workspaceId: string) => ({ params: { workspaceId } }),
  ),
  createFolder: change(['folder'], folder, { isCreation: true })(
    'POST',
    '/folders',
    (body: FolderFields & { workspaceId: string }) => ({
      body,
    }),
  ),
  updateFolder: change(['folder'])(
    'PATCH',
    '/folders/:folderId',
    (folderId: string, body: Partial<FolderFields>) => ({ params: { folderId }, body }),
  ),
  deleteFolder: change(['folder', 'conversation', 'message', 'brain-attachment'])(
    'DELETE',
    '/folders/:folderId',
    (folderId: string) => ({
      params: { folderId },
    }),
  ),
}
