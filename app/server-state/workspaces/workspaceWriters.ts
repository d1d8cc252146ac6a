import type { Invitation, Workspace } from '@api/records'
import { partialMatchKey, type QueryClient } from '@tanstack/vue-query'
import { write } from '../cache/cacheWriters'
import { changeJournalOf } from '../cache/changeJournal'
import { persistQueries } from '../cache/persistence'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { isNewerWorkspace, mergeWorkspaces } from './mergeWorkspaces'

/** How long the service may still respond with an older copy of a workspace. */
const LAG_MS = 30_000

/** Writes a workspace from an event or response into the cache, unless the cached copy is newer. */
export async function applyIncomingWorkspace(queryClient: QueryClient, uid: string, workspace: Workspace) {
  const list = workspaceQueryKeys.list(uid)
  const detail = workspaceQueryKeys.detail(uid, workspace.id)
  let isArriving = true
  // At equal times the later response wins, since members may have changed without a new time.
  const isKept = (one: Workspace) =>
    one.id !== workspace.id ||
    (isArriving ? isNewerWorkspace(one, workspace) : !isNewerWorkspace(workspace, one))
  const merge = (one: Workspace) => (isKept(one) ? one : mergeWorkspaces(one, workspace))
  changeJournalOf(queryClient).write<Workspace | Workspace[]>({
    uid,
    concerns: (queryKey) => partialMatchKey(queryKey, list) || partialMatchKey(queryKey, detail),
    apply: (data) => (Array.isArray(data) ? data.map(merge) : merge(data)),
    lagMs: LAG_MS,
  })
  isArriving = false
  await persistWorkspace(queryClient, uid, workspace.id)
}

export async function addWorkspace(queryClient: QueryClient, uid: string, workspace: Workspace) {
  write<Workspace[]>(queryClient, uid, workspaceQueryKeys.list(uid), (workspaces) =>
    workspaces.some(({ id }) => id === workspace.id) ? workspaces : [...workspaces, workspace],
  )
  await persistWorkspace(queryClient, uid, workspace.id)
}

export function applyInvitationStatus(
  queryClient: QueryClient,
  uid: string,
  { invitationId, workspaceId, status }: { invitationId: string; workspaceId: string; status: string },
) {
  const queryKeys = [workspaceQueryKeys.invitations(uid, workspaceId), workspaceQueryKeys.myInvitations(uid)]
  changeInvitations(queryClient, uid, queryKeys, (invitations) =>
    invitations.map((invitation) =>
      invitation.id === invitationId ? { ...invitation, status } : invitation,
    ),
  )
}

export function changeInvitations(
  queryClient: QueryClient,
  uid: string,
  queryKeys: (readonly unknown[])[],
  change: (invitations: Invitation[]) => Invitation[],
) {
  for (const queryKey of queryKeys) write(queryClient, uid, queryKey, change)
}

async function persistWorkspace(queryClient: QueryClient, uid: string, workspaceId: string) {
  const queryKeys = [workspaceQueryKeys.list(uid), workspaceQueryKeys.detail(uid, workspaceId)]
  await Promise.all(queryKeys.map((queryKey) => persistQueries(queryClient, { queryKey, exact: true })))
}
