import type { ReactiveId } from '../cache/usePrivateQuery'
import { useCurrentWorkspace } from '../workspaces/useCurrentWorkspace'
import { useWorkspacePermissions } from '../workspaces/useWorkspacePermissions'
import { useWorkspaceQuery } from '../workspaces/workspaceQueries'

/** A link can lead to a Brain of another workspace: pass the Brain's own wherever there is one. */
export function useBrainPermissions(workspaceId: ReactiveId = useCurrentWorkspace().currentWorkspaceId) {
  const workspaceQuery = useWorkspaceQuery(workspaceId)
  return { workspaceQuery, canWriteBrains: useWorkspacePermissions(workspaceQuery.data).canManage }
}
