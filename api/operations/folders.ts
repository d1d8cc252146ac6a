import { operation } from '../operation'
import type { Folder } from '../records'

type FolderFields = Pick<Folder, 'name' | 'iconName' | 'iconColor'>

export const folderOperations = {
  getAllFoldersInWorkspace: operation<Folder[]>()(
    'GET',
    '/workspaces/:workspaceId/folders',
    (workspaceId: string) => ({ params: { workspaceId } }),
  ),
  createFolder: operation<Folder>({ isCreation: true })(
    'POST',
    '/folders',
    (body: FolderFields & { workspaceId: string }) => ({
      body,
    }),
  ),
  updateFolder: operation<void>()(
    'PATCH',
    '/folders/:folderId',
    (folderId: string, body: Partial<FolderFields>) => ({ params: { folderId }, body }),
  ),
  deleteFolder: operation<void>()('DELETE', '/folders/:folderId', (folderId: string) => ({
    params: { folderId },
  })),
}
