import { listOf } from '@api/checks'
import { workspace } from '@api/recordSchemas'
import type { Invitation, Workspace, WorkspacePreview } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { type ReactiveFlag, type ReactiveId, usePrivateQuery } from '../cache/usePrivateQuery'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'

export function useWorkspaceListQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<Workspace[]>({ enabled }, (uid) => ({
    queryKey: workspaceQueryKeys.list(uid),
    follows: ['workspace'],
    read: (api, call) => api.getAllWorkspaces(call),
    store: { in: 'workspace', as: listOf(workspace) },
  }))
}

/** One workspace. Starts with its entry in the cached list. */
export function useWorkspaceQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  const queryClient = useService('$queryClient')
  return usePrivateQuery<Workspace>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: workspaceQueryKeys.detail(uid, id),
    follows: ['workspace'],
    read: (api, call) => api.getWorkspaceById(id, call),
    initialData: () =>
      queryClient.getQueryData<Workspace[]>(workspaceQueryKeys.list(uid))?.find((each) => each.id === id),
    // The list may be restored from an earlier visit, so this is refetched.
    initialDataUpdatedAt: 0,
    store: { in: 'workspace', as: workspace },
  }))
}

/** What an invited person may see before joining. */
export function useWorkspacePreviewQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<WorkspacePreview>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: workspaceQueryKeys.preview(uid, id),
    follows: ['workspace'],
    read: (api, call) => api.getWorkspacePreview(id, call),
    staleMinutes: 5,
  }))
}

/** The invitations that were sent for a workspace. */
export function useWorkspaceInvitationsQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<Invitation[]>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: workspaceQueryKeys.invitations(uid, id),
    follows: ['invitation'],
    read: (api, call) => api.getAllInvitations(id, call),
  }))
}

/** The user's invitations. The server only returns them for a verified address. */
export function useMyInvitationsQuery(enabled?: ReactiveFlag) {
  const { user } = useAuthState()
  return usePrivateQuery<Invitation[]>({ enabled }, (uid) => ({
    queryKey: workspaceQueryKeys.myInvitations(uid),
    follows: ['invitation', 'workspace'],
    enabled: user.value?.emailVerified !== false,
    read: (api, call) => api.getMyInvitations(call),
  }))
}
