import type { QueryKey } from '@tanstack/vue-query'
import { idPart, isId, type OptionalId, readQueryKey, userPart } from './queryKeyParts'

const DOMAIN = 'message'
const byUser = (uid: OptionalId) => [DOMAIN, userPart(uid)] as const
const histories = (uid: OptionalId) => [...byUser(uid), 'history'] as const

/** Used instead of a workspace id for lab conversations. */
export const COUNCIL_HISTORY_SCOPE = 'council'
export const RESEARCH_HISTORY_SCOPE = 'research'

export const messageQueryKeys = {
  all: [DOMAIN] as const,
  byUser,
  histories,
  /** The scope is a workspace's id, or one of the laboratory's scopes. */
  workspaceHistories: (uid: OptionalId, scope: OptionalId) => [...histories(uid), idPart(scope)] as const,
  history: (uid: OptionalId, scope: OptionalId, conversationId: OptionalId) =>
    [...histories(uid), idPart(scope), idPart(conversationId)] as const,
}

export interface MessageQueryKeyInfo {
  kind: 'history'
  uid: string
  workspaceId: string
  conversationId: string
}

export function parseMessageQueryKey(queryKey: QueryKey): MessageQueryKeyInfo | null {
  const key = readQueryKey(queryKey, DOMAIN)
  if (!key) return null
  const [kind, workspaceId, conversationId] = key.rest
  if (kind !== 'history' || !isId(workspaceId) || !isId(conversationId)) return null
  return { kind, uid: key.uid, workspaceId, conversationId }
}
