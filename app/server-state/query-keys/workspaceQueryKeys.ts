import type { QueryKey } from '@tanstack/vue-query'
import { idPart, isId, type OptionalId, readQueryKey, userPart } from './queryKeyParts'

const DOMAIN = 'workspace'
const byUser = (uid: OptionalId) => [DOMAIN, userPart(uid)] as const

export const workspaceQueryKeys = {
  all: [DOMAIN] as const,
  byUser,
  list: (uid: OptionalId) => [...byUser(uid), 'list'] as const,
  myInvitations: (uid: OptionalId) => [...byUser(uid), 'my-invitations'] as const,
  detail: (uid: OptionalId, workspaceId: OptionalId) =>
    [...byUser(uid), 'detail', idPart(workspaceId)] as const,
  preview: (uid: OptionalId, workspaceId: OptionalId) =>
    [...byUser(uid), 'preview', idPart(workspaceId)] as const,
  invitations: (uid: OptionalId, workspaceId: OptionalId) =>
    [...byUser(uid), 'invitations', idPart(workspaceId)] as const,
}

export type WorkspaceQueryKeyInfo = { uid: string } & (
  | { kind: 'list' | 'my-invitations' }
  | { kind: 'detail' | 'preview' | 'invitations'; workspaceId: string }
)

export function parseWorkspaceQueryKey(queryKey: QueryKey): WorkspaceQueryKeyInfo | null {
  const key = readQueryKey(queryKey, DOMAIN)
  if (!key) return null
  const [kind, workspaceId] = key.rest
  if (kind === 'list' || kind === 'my-invitations') return { kind, uid: key.uid }
  if ((kind === 'detail' || kind === 'preview' || kind === 'invitations') && isId(workspaceId))
    return { kind, uid: key.uid, workspaceId }
  return null
}
