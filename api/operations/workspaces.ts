import { listOf } from '../checks'
import { operation } from '../operation'
import { invitation, workspace, workspacePreview } from '../recordSchemas'
import type { Workspace } from '../records'

const one = (workspaceId: string) => ({ params: { workspaceId } })

export const workspaceOperations = {
  getAllWorkspaces: operation(listOf(workspace))('GET', '/workspaces', () => ({})),
  getWorkspaceById: operation(workspace)('GET', '/workspaces/:workspaceId', one),
  getWorkspacePreview: operation(workspacePreview)('GET', '/workspaces/:workspaceId/preview', one),
  createWorkspace: operation(workspace, { isCreation: true })(
    'POST',
    '/workspaces',
    (body: { workspaceName: string }) => ({
      body,
    }),
  ),
  updateWorkspace: operation(workspace)(
    'PATCH',
    '/workspaces/:workspaceId',
    (
      workspaceId: string,
      body: Partial<Pick<Workspace, 'name' | 'enabled' | 'whiteList' | 'creditUsage'>>,
    ) => ({ params: { workspaceId }, body }),
  ),
  deleteWorkspace: operation()('DELETE', '/workspaces/:workspaceId', one),
  leaveWorkspace: operation()('POST', '/workspaces/:workspaceId/leave', one),
  changeMemberRole: operation()(
    'POST',
    '/workspaces/:workspaceId/roles',
    (workspaceId: string, body: { targetUserId: string; role: 'ADMIN' | 'MEMBER' }) => ({
      params: { workspaceId },
      body,
    }),
  ),
  removeWorkspaceMembers: operation(workspace)(
    'POST',
    '/workspaces/:workspaceId/remove-members',
    (workspaceId: string, body: { memberIds: string[] }) => ({ params: { workspaceId }, body }),
  ),
  getAllInvitations: operation(listOf(invitation))('GET', '/workspaces/:workspaceId/invitations', one),
  getMyInvitations: operation(listOf(invitation))('GET', '/invitations', () => ({})),
  issueInvitation: operation(undefined, { isCreation: true })(
    'POST',
    '/invitations',
    (body: { email: string; description?: string; workspaceId: string }) => ({ body }),
  ),
  cancelInvitation: operation()('DELETE', '/invitations/:invitationId', (invitationId: string) => ({
    params: { invitationId },
  })),
  acceptInvitation: operation(undefined, { isCreation: true })(
    'POST',
    '/invitations/accept',
    (body: { token: string }) => ({ body }),
  ),
  rejectInvitation: operation()('POST', '/invitations/reject', (body: { token: string }) => ({ body })),
}
