import type { QueryKey } from '@tanstack/vue-query'
import { idPart, isId, type OptionalId, readQueryKey, userPart } from './queryKeyParts'

const DOMAIN = 'brain'
const byUser = (uid: OptionalId) => [DOMAIN, userPart(uid)] as const
const entrySearches = (uid: OptionalId, brainId: OptionalId) =>
  [...byUser(uid), 'entry-search', idPart(brainId)] as const

export const brainQueryKeys = {
  all: [DOMAIN] as const,
  byUser,
  lists: (uid: OptionalId) => [...byUser(uid), 'list'] as const,
  list: (uid: OptionalId, workspaceId: OptionalId) => [...byUser(uid), 'list', idPart(workspaceId)] as const,
  details: (uid: OptionalId) => [...byUser(uid), 'detail'] as const,
  detail: (uid: OptionalId, brainId: OptionalId) => [...byUser(uid), 'detail', idPart(brainId)] as const,
  attachments: (uid: OptionalId) => [...byUser(uid), 'attachment'] as const,
  /** The Brain that a conversation uses. */
  attachment: (uid: OptionalId, conversationId: OptionalId) =>
    [...byUser(uid), 'attachment', idPart(conversationId)] as const,
  graph: (uid: OptionalId, brainId: OptionalId) => [...byUser(uid), 'graph', idPart(brainId)] as const,
  entries: (uid: OptionalId) => [...byUser(uid), 'entry'] as const,
  entry: (uid: OptionalId, entryId: OptionalId) => [...byUser(uid), 'entry', idPart(entryId)] as const,
  entrySearches,
  entrySearch: (uid: OptionalId, brainId: OptionalId, query: string) =>
    [...entrySearches(uid, brainId), query] as const,
}

export type BrainQueryKeyInfo = { uid: string } & (
  | { kind: 'list'; workspaceId: string }
  | { kind: 'detail' | 'graph'; brainId: string }
  | { kind: 'attachment'; conversationId: string }
  | { kind: 'entry'; entryId: string }
  | { kind: 'entry-search'; brainId: string; query: string }
)

export function parseBrainQueryKey(queryKey: QueryKey): BrainQueryKeyInfo | null {
  const key = readQueryKey(queryKey, DOMAIN)
  if (!key) return null
  const { uid } = key
  const [kind, id, query] = key.rest
  if (!isId(id)) return null
  if (kind === 'list') return { kind, uid, workspaceId: id }
  if (kind === 'detail' || kind === 'graph') return { kind, uid, brainId: id }
  if (kind === 'attachment') return { kind, uid, conversationId: id }
  if (kind === 'entry') return { kind, uid, entryId: id }
  if (kind === 'entry-search' && typeof query === 'string') return { kind, uid, brainId: id, query }
  return null
}
