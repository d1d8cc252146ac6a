import { conversationQueryKeys } from '../../conversations/conversationQueryKeys'
import { applyFolderChange } from '../../folders/folderWriters'
import { applyFavoriteModels } from '../../models/favoriteModels'
import { workspaceQueryKeys } from '../../workspaces/workspaceQueryKeys'
import {
  applyIncomingWorkspace,
  applyInvitationStatus,
  refreshWorkspaceAfterMembersChange,
} from '../../workspaces/workspaceWriters'
import type { IdentityGate } from '../identityGate'
import type { DomainEventOptions } from './bindDomainEvents'

export function bindWorkspaceEvents(gate: IdentityGate, options: DomainEventOptions) {
  const { queryClient, accessLoss, notices } = options

  gate.on('workspace:updated', (workspace, uid) => {
    void applyIncomingWorkspace(queryClient, uid, workspace)
  })
  gate.on('workspace:members_updated', ({ workspaceId }, uid) => {
    void refreshWorkspaceAfterMembersChange(queryClient, uid, workspaceId)
  })
  gate.on('workspace:deleted', ({ workspaceId }, uid) => {
    void accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  })
  gate.on('workspace:access_revoked', ({ workspaceId }, uid) => {
    void accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  })
  gate.on('workspace:invited', (invitation, uid) => {
    void queryClient.invalidateQueries({ queryKey: workspaceQueryKeys.myInvitations(uid) })
    notices.onWorkspaceInvited(invitation)
  })
  gate.on('workspace:invitation_status_changed', (change, uid) => {
    void applyInvitationStatus(queryClient, uid, change)
  })

  gate.on('folders:updated', (change, uid) => {
    void applyFolderChange(queryClient, uid, change)
    if (change.action !== 'DELETED') return
    queryClient.removeQueries({
      queryKey: conversationQueryKeys.folder(uid, change.folder.id),
      type: 'inactive',
    })
  })

  gate.on('user:favorite_models_updated', (favorites, uid) => {
    void applyFavoriteModels(queryClient, uid, favorites)
  })
}
