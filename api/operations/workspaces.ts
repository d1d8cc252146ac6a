import { operation } from '../operation'
import type { Invitation, Workspace, WorkspacePreview } from '../records'

const one = (workspaceId: string) => ({ params: { workspaceId } })

export const workspaceOperations = {
  getAllWorkspaces: operation<Workspace[]>()('GET', '/workspaces', () => ({})),
  getWorkspaceById: operation<Workspace>()('GET', '/workspaces/:workspaceId', one),
  getWorkspacePreview: operation<WorkspacePreview>()('GET', '/workspaces/:workspaceId/preview', one),
  createWorkspace: operation<Workspace>({ isCreation: true })(
    'POST',
    '/workspaces',
    (body: { workspaceName: string }) => ({
      body,
    }),
  ),
  updateWorkspace: operation<Workspace>()(
    'PATCH',
    '/workspaces/:workspaceId',
    (
      workspaceId: string,
      body: Partial<Pick<Workspace, 'name' | 'enabled' | 'whiteList' | 'creditUsage'>>,
    ) => ({ params: { workspaceId }, body }),
  ),
  deleteWorkspace: operation<void>()('DELETE', '/workspaces/:workspaceId', one),
  leaveWorkspace: operation<void>()('POST', '/workspaces/:workspaceId/leave', one),
  changeMemberRole: operation<void>()(
    'POST',
    '/workspaces/:workspaceId/roles',
    (workspaceId: string, body: { targetUserId: string; role: 'ADMIN' | 'MEMBER' }) => ({
      params: { workspaceId },
      body,
    }),
  ),
  removeWorkspaceMembers: operation<Workspace>()(
    'POST',
    '/workspaces/:workspaceId/remove-members',
    (workspaceId: string, body: { memberIds: string[] }) => ({ params: { workspaceId }, body }),
  ),
  getAllInvitations: operation<Invitation[]>()('GET', '/workspaces/:workspaceId/invitations', one),
  getMyInvitations: operation<Invitation[]>()('GET', '/invitations', () => ({})),
  issueInvitation: operation<void>({ isCreation: true })(
    'POST',
    '/invitations',
    (body: { email: string; description?: string; workspaceId: string }) => ({ body }),
  ),
  cancelInvitation: operation<void>()('DELETE', '/invitations/:invitationId', (invitationId: string) => ({
    params: { invitationId },
  })),
  acceptInvitation: operation<void>({ isCreation: true })(
    'POST',
    '/invitations/accept',
    (body: { token: string }) => ({ body }),
  ),
  rejectInvitation: operation<void>()('POST', '/invitations/reject', (body: { token: string }) => ({ body })),
}
