import { applyFolderChange } from '../folders/folderWriters'
import { applyFavoriteModels } from '../models/favoriteModels'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import type { EventHandlers } from '../realtime/identityGate'
import { applyIncomingWorkspace, applyInvitationStatus } from '../workspaces/workspaceWriters'
import type { DomainEventOptions } from './bindDomainEvents'

export function workspaceEvents(options: DomainEventOptions) {
  const { queryClient, accessLoss, notices } = options

  return {
    'workspace:updated': (workspace, uid) => {
      void applyIncomingWorkspace(queryClient, uid, workspace)
    },
    'workspace:deleted': ({ workspaceId }, uid) => {
      void accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
    },
    'workspace:access_revoked': ({ workspaceId }, uid) => {
      void accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
    },
    'workspace:invited': notices.onWorkspaceInvited,
    'workspace:invitation_status_changed': (change, uid) => applyInvitationStatus(queryClient, uid, change),

    'folders:updated': (change, uid) => {
      void applyFolderChange(queryClient, uid, change)
      if (change.action !== 'DELETED') return
      queryClient.removeQueries({
        queryKey: conversationQueryKeys.folder(uid, change.folder.id),
        type: 'inactive',
      })
    },

    'user:favorite_models_updated': (favorites, uid) => {
      void applyFavoriteModels(queryClient, uid, favorites)
    },
  } satisfies Partial<EventHandlers>
}
