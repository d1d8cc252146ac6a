import type { OmbrixClient } from '@api/client'
import type { Workspace } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { readAgain } from '../cache/readAgain'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { markOwnDeletion } from '../removal/ownDeletions'
import { addWorkspace, applyIncomingWorkspace, changeInvitations } from './workspaceWriters'

type Argument<Name extends keyof OmbrixClient, Index extends 0 | 1 = 0> = Parameters<
  OmbrixClient[Name]
>[Index]

export function useCreateWorkspaceMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<Argument<'createWorkspace'>, Workspace>({
    request: (api, variables) => api.createWorkspace(variables),
    succeed: (uid, workspace) => addWorkspace(queryClient, uid, workspace),
  })
}

/** Pass only the changed settings. */
export function useUpdateWorkspaceMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ workspaceId: string; data: Argument<'updateWorkspace', 1> }, Workspace>({
    request: (api, { workspaceId, data }) => api.updateWorkspace(workspaceId, data),
    succeed: (uid, workspace) => applyIncomingWorkspace(queryClient, uid, workspace),
  })
}

/** Takes the workspace's id. */
export function useDeleteWorkspaceMutation() {
  const accessLoss = useService('$accessLossReconciler')
  return usePrivateMutation<string>({
    request: (api, workspaceId) => api.deleteWorkspace(workspaceId),
    optimistic: (_, workspaceId) => markOwnDeletion(workspaceId),
    succeed: (uid, _, workspaceId) => accessLoss.handleWorkspaceDeparture(uid, workspaceId),
  })
}

/** Takes the workspace's id. */
export function useLeaveWorkspaceMutation() {
  const accessLoss = useService('$accessLossReconciler')
  return usePrivateMutation<string>({
    request: (api, workspaceId) => api.leaveWorkspace(workspaceId),
    optimistic: (_, workspaceId) => markOwnDeletion(workspaceId),
    succeed: (uid, _, workspaceId) => accessLoss.handleWorkspaceDeparture(uid, workspaceId),
  })
}

export function useChangeMemberRoleMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ workspaceId: string; data: Argument<'changeMemberRole', 1> }>({
    request: (api, { workspaceId, data }) => api.changeMemberRole(workspaceId, data),
    // Done once the new role is shown.
    succeed: (uid) => readAgain(queryClient, { queryKey: workspaceQueryKeys.byUser(uid) }),
  })
}

/** Takes membership ids, not user ids. */
export function useRemoveWorkspaceMembersMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ workspaceId: string; data: Argument<'removeWorkspaceMembers', 1> }, Workspace>({
    request: (api, { workspaceId, data }) => api.removeWorkspaceMembers(workspaceId, data),
    succeed: (uid, workspace) => applyIncomingWorkspace(queryClient, uid, workspace),
  })
}

export function useIssueInvitationMutation() {
  return usePrivateMutation<Argument<'issueInvitation'>>({
    request: (api, variables) => api.issueInvitation(variables),
  })
}

export function useCancelInvitationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ invitationId: string; workspaceId: string }>({
    request: (api, { invitationId }) => api.cancelInvitation(invitationId),
    succeed: (uid, _, { invitationId, workspaceId }) =>
      changeInvitations(queryClient, uid, [workspaceQueryKeys.invitations(uid, workspaceId)], (invitations) =>
        invitations.filter(({ id }) => id !== invitationId),
      ),
  })
}

export function useAcceptInvitationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ token: string }>({
    async request(api, { token }) {
      try {
        await api.acceptInvitation({ token })
      } catch (error) {
        // It may have been accepted on another device at the same moment.
        const invitations = await api.getMyInvitations().catch(() => [])
        if (invitations.find((each) => each.token === token)?.status !== 'ACCEPTED') throw error
      }
    },
    // A workspace can be opened once it is listed.
    succeed: (uid) => readAgain(queryClient, { queryKey: workspaceQueryKeys.list(uid) }),
  })
}

export function useRejectInvitationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ token: string }>({
    request: (api, variables) => api.rejectInvitation(variables),
    succeed: (uid, _, { token }) =>
      changeInvitations(queryClient, uid, [workspaceQueryKeys.myInvitations(uid)], (invitations) =>
        invitations.filter((invitation) => invitation.token !== token),
      ),
  })
}
