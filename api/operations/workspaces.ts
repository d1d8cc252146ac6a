import { listOf } from '../checks'
import { change, operation } from '../operation'
import { invitation, workspace, workspacePreview } from '../recordSchemas'
import type { Workspace } from '../records'

const one = (workspaceId: string) => ({ params: { workspaceId } })

export const workspaceOperations = {
  getAllWorkspaces: operation(listOf(workspace))('GET', '/workspaces', () => ({})),
  getWorkspaceById: operation(workspace)('GET', '/workspaces/:workspaceId', one),
  getWorkspacePreview: operation(workspacePreview)('GET', '/workspaces/:workspaceId/preview', one),
  createWorkspace: change(['workspace'], workspace, { isCreation: true })(
    'POST',
    '/workspaces',
    (body: { workspaceName: string }) => ({
      body,
    }),
  ),
  updateWorkspace: change(['workspace'], workspace)(
    'PATCH',
    '/workspaces/:workspaceId',
    (
      workspaceId: string,
      body: Partial<Pick<Workspace, 'name' | 'enabled' | 'whiteList' | 'creditUsage'>>,
    ) => ({ params: { workspaceId }, body }),
  ),
  deleteWorkspace: change(['workspace', 'invitation'])('DELETE', '/workspaces/:workspaceId', one),
  leaveWorkspace: change(['workspace'])('POST', '/workspaces/:workspaceId/leave', one),
  changeMemberRole: change(['workspace'])(
    'POST',
    '/workspaces/:workspaceId/roles',
    (workspaceId: string, body: { targetUserId: string; role: 'ADMIN' | 'MEMBER' }) => ({
      params: { workspaceId },
      body,
    }),
  ),
  removeWorkspaceMembers: change(['workspace'], workspace)(
    'POST',
    '/workspaces/:workspaceId/remove-members',
    (workspaceId: string, body: { memberIds: string[] }) => ({ params: { workspaceId }, body }),
  ),
  getAllInvitations: operation(listOf(invitation))('GET', '/workspaces/:workspaceId/invitations', one),
  getMyInvitations: operation(listOf(invitation))('GET', '/invitations', () => ({})),
  issueInvitation: change(['invitation'], undefined, { isCreation: true })(
    'POST',
    '/invitations',
    (body: { email: string; description?: string; workspaceId: string }) => ({ body }),
  ),
  cancelInvitation: change(['invitation'])(
    'DELETE',
    '/invitations/:invitationId',
    (invitationId: string) => ({
      params: { invitationId },
    }),
  ),
  acceptInvitation: change(['invitation', 'workspace'], undefined, { isCreation: true })(
    'POST',
    '/invitations/accept',
    (body: { token: string }) => ({ body }),
  ),
  rejectInvitation: change(['invitation'])('POST', '/invitations/reject', (body: { token: string }) => ({
    body,
  })),
}
