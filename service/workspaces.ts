import { randomUUID } from 'node:crypto'
import type { Workspace, WorkspaceMember } from '../api/records'
import { ServiceError, type Services } from './route'
import type { Store } from './store'

interface WorkspaceRow {
  id: string
  name: string
  ownerId: string
  enabled: number
  creditUsage: Workspace['creditUsage']
  whiteList: string
  createdAt: string
  updatedAt: string
}

export const memberIds = (store: Store, workspaceId: string) =>
  store
    .all<{ userId: string }>('SELECT userId FROM members WHERE workspaceId = ?', workspaceId)
    .map((member) => member.userId)

export const workspaceIds = (store: Store, uid: string) =>
  store
    .all<{ workspaceId: string }>(
      `SELECT workspaceId FROM members JOIN workspaces ON workspaces.id = workspaceId
       WHERE userId = ? ORDER BY ownerId != userId, workspaces.createdAt`,
      uid,
    )
    .map((member) => member.workspaceId)

export function readWorkspace(store: Store, workspaceId: string): Workspace {
  const row = store.one<WorkspaceRow>('SELECT * FROM workspaces WHERE id = ?', workspaceId)
  if (!row) throw new ServiceError(404, 'WORKSPACE_NOT_FOUND')
  const members = store.all<WorkspaceMember>(
    `SELECT members.id, userId, coalesce("user".name, userId) AS name, role FROM members
     LEFT JOIN "user" ON "user".uid = userId WHERE workspaceId = ? ORDER BY userId != ?, joinedAt, members.rowid`,
    workspaceId,
    row.ownerId,
  )
  return {
    id: row.id,
    name: row.name,
    ownerId: row.ownerId,
    enabled: Boolean(row.enabled),
    creditUsage: row.creditUsage,
    whiteList: JSON.parse(row.whiteList),
    members: members.map(({ id, userId, name, role }) => ({ id, userId, name, role })),
    createdAt: row.createdAt,
    updatedAt: row.updatedAt,
  }
}

/** The workspace, if this person may see it. */
export function requireMember(store: Store, workspaceId: string, uid: string): Workspace {
  const workspace = readWorkspace(store, workspaceId)
  if (!workspace.members.some((member) => member.userId === uid)) {
    throw new ServiceError(403, 'USER_NOT_IN_WORKSPACE')
  }
  return workspace
}

/** Also requires the workspace to be enabled. Disabled ones are read-only. */
export function requireActiveMember(store: Store, workspaceId: string, uid: string): Workspace {
  const workspace = requireMember(store, workspaceId, uid)
  if (!workspace.enabled) throw new ServiceError(403, 'THIS_WORKSPACE_IS_DISABLED')
  return workspace
}

export const isManager = (workspace: Workspace, uid: string) =>
  workspace.ownerId === uid ||
  workspace.members.some((member) => member.userId === uid && member.role === 'ADMIN')

export function requireManager(store: Store, workspaceId: string, uid: string): Workspace {
  const workspace = requireMember(store, workspaceId, uid)
  if (!isManager(workspace, uid)) throw new ServiceError(403, 'ONLY_MANAGERS_MAY_DO_THIS')
  return workspace
}

export function requireOwner(store: Store, workspaceId: string, uid: string): Workspace {
  const workspace = requireMember(store, workspaceId, uid)
  if (workspace.ownerId !== uid) throw new ServiceError(403, 'ONLY_THE_OWNER_MAY_DO_THIS')
  return workspace
}

export function addWorkspace(
  store: Store,
  {
    ownerId,
    name,
    id = randomUUID(),
    at = now(),
  }: { ownerId: string; name: string; id?: string; at?: string },
) {
  store.insert('workspaces', { id, name, ownerId, creditUsage: 'OWNER_CREDIT', createdAt: at, updatedAt: at })
  addMember(store, id, ownerId, 'ADMIN', at)
  return id
}

export function addMember(
  store: Store,
  workspaceId: string,
  userId: string,
  role: WorkspaceMember['role'],
  at = now(),
) {
  store.insert('members', { id: randomUUID(), workspaceId, userId, role, joinedAt: at })
}

export function tellMembersUpdated({ store, realtime }: Services, workspaceId: string) {
  touchWorkspace(store, workspaceId)
  realtime.tell(memberIds(store, workspaceId), 'workspace:members_updated', { workspaceId })
}

/** Updates `updatedAt`, by which clients compare copies. */
export const touchWorkspace = (store: Store, workspaceId: string) =>
  store.update('workspaces', workspaceId, { updatedAt: now() })

const now = () => new Date().toISOString()
