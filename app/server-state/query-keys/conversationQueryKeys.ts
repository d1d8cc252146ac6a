import type { QueryKey } from '@tanstack/vue-query'
import { idPart, isId, type OptionalId, readQueryKey, userPart } from './queryKeyParts'

const DOMAIN = 'conversation'
const byUser = (uid: OptionalId) => [DOMAIN, userPart(uid)] as const

export const conversationQueryKeys = {
  all: [DOMAIN] as const,
  byUser,
  /** Every list of the sidebar, of folders and of the laboratory. */
  lists: (uid: OptionalId) => [...byUser(uid), 'list'] as const,
  sidebar: (uid: OptionalId, workspaceId: OptionalId) =>
    [...byUser(uid), 'list', 'sidebar', idPart(workspaceId)] as const,
  folder: (uid: OptionalId, folderId: OptionalId) =>
    [...byUser(uid), 'list', 'folder', idPart(folderId)] as const,
  laboratory: (uid: OptionalId, name: string) => [...byUser(uid), 'list', 'laboratory', name] as const,
  searches: (uid: OptionalId) => [...byUser(uid), 'search'] as const,
  search: (uid: OptionalId, workspaceId: OptionalId, keyword: string) =>
    [...byUser(uid), 'search', idPart(workspaceId), keyword] as const,
  detail: (uid: OptionalId, conversationId: OptionalId) =>
    [...byUser(uid), 'detail', idPart(conversationId)] as const,
  export: (uid: OptionalId, conversationId: OptionalId) =>
    [...byUser(uid), 'export', idPart(conversationId)] as const,
}

export type ConversationQueryKeyInfo = { uid: string } & (
  | { kind: 'sidebar'; workspaceId: string }
  | { kind: 'folder'; folderId: string }
  | { kind: 'laboratory'; name: string }
  | { kind: 'search'; workspaceId: string; keyword: string }
  | { kind: 'detail' | 'export'; conversationId: string }
)

export function parseConversationQueryKey(queryKey: QueryKey): ConversationQueryKeyInfo | null {
  const key = readQueryKey(queryKey, DOMAIN)
  if (!key) return null
  const { uid } = key
  const [kind, first, second] = key.rest
  if (!isId(first)) return null
  if (kind === 'detail' || kind === 'export') return { kind, uid, conversationId: first }
  if (kind === 'search' && typeof second === 'string')
    return { kind, uid, workspaceId: first, keyword: second }
  if (kind !== 'list' || !isId(second)) return null
  if (first === 'sidebar') return { kind: 'sidebar', uid, workspaceId: second }
  if (first === 'folder') return { kind: 'folder', uid, folderId: second }
  if (first === 'laboratory') return { kind: 'laboratory', uid, name: second }
  return null
}
