import { listOf } from '../checks'
import { operation } from '../operation'
import { folder } from '../recordSchemas'
import type { Folder } from '../records'

type FolderFields = Pick<Folder, 'name' | 'iconName' | 'iconColor'>

export const folderOperations = {
  getAllFoldersInWorkspace: operation(listOf(folder))(
    'GET',
    '/workspaces/:workspaceId/folders',
    (workspaceId: string) => ({ params: { workspaceId } }),
  ),
  createFolder: operation(folder, { isCreation: true })(
    'POST',
    '/folders',
    (body: FolderFields & { workspaceId: string }) => ({
      body,
    }),
  ),
  updateFolder: operation()(
    'PATCH',
    '/folders/:folderId',
    (folderId: string, body: Partial<FolderFields>) => ({ params: { folderId }, body }),
  ),
  deleteFolder: operation()('DELETE', '/folders/:folderId', (folderId: string) => ({
    params: { folderId },
  })),
}
