import { randomUUID } from 'node:crypto'
import { isFolderColor, isFolderIcon } from '../../api/folderLook'
import { operations } from '../../api/operations'
import type { Folder } from '../../api/records'
import { checkName, checkThat, ifGiven } from '../checkInput'
import { type ConversationRow, removeConversation } from '../conversations'
import { findFolder, readFolders, tellFolder } from '../folders'
import { route } from '../route'
import { requireManager, requireMember } from '../workspaces'

export const routes = [
  route(operations.getAllFoldersInWorkspace, ({ store, user, params: { workspaceId } }) => {
    requireMember(store, workspaceId, user.uid)
    return readFolders(store, workspaceId)
  }),
  route(operations.createFolder, ({ user, body, ...services }) => {
    requireManager(services.store, body.workspaceId, user.uid)
    const now = new Date().toISOString()
    const folder: Folder = {
      id: randomUUID(),
      workspaceId: body.workspaceId,
      name: checkName(body.name),
      iconName: checkThat(body.iconName, isFolderIcon),
      iconColor: checkThat(body.iconColor, isFolderColor),
      createdAt: now,
      updatedAt: now,
    }
    services.store.insert('folders', { ...folder })
    tellFolder(services, 'CREATED', folder)
    return folder
  }),
  route(operations.updateFolder, ({ user, params: { folderId }, body, ...services }) => {
    const { store } = services
    requireManager(store, findFolder(store, folderId).workspaceId, user.uid)
    store.update('folders', folderId, {
      name: ifGiven(body.name, checkName),
      iconName: ifGiven(body.iconName, (icon) => checkThat(icon, isFolderIcon)),
      iconColor: ifGiven(body.iconColor, (color) => checkThat(color, isFolderColor)),
      updatedAt: new Date().toISOString(),
    })
    tellFolder(services, 'UPDATED', findFolder(store, folderId))
  }),
  route(operations.deleteFolder, ({ user, params: { folderId }, ...services }) => {
    const { store } = services
    const folder = findFolder(store, folderId)
    requireManager(store, folder.workspaceId, user.uid)
    const inside = store.all<ConversationRow>('SELECT * FROM conversations WHERE parentId = ?', folderId)
    for (const conversation of inside) removeConversation(services, conversation)
    store.run('DELETE FROM folders WHERE id = ?', folderId)
    tellFolder(services, 'DELETED', folder)
  }),
]
