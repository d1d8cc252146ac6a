/*
 * Turns a failed query into the resource that the user has lost. `classifyAccessError` reads the
 * kind of loss from the error, and `accessScopeOf` joins that kind with the ids in the query key
 * to name a workspace, conversation or folder. Both answer null where no loss can be told, so a
 * caller has to handle that at either step.
 */
import { isClientError } from '@api/ClientError'
import type { QueryKey } from '@tanstack/vue-query'
import { parseBrainQueryKey } from '../query-keys/brainQueryKeys'
import { parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import { parseFolderQueryKey } from '../query-keys/folderQueryKeys'
import { parseMessageQueryKey } from '../query-keys/messageQueryKeys'
import { parseWorkspaceQueryKey } from '../query-keys/workspaceQueryKeys'

export type AccessErrorKind = 'workspace' | 'conversation' | 'unknown'

/** The lost resource. A workspace without an id means "one of the user's workspaces". */
export type AccessScope = { uid: string } & (
  | { kind: 'workspace'; workspaceId?: string }
  | { kind: 'conversation'; conversationId: string }
  | { kind: 'folder'; folderId: string }
)

const CODES: Record<string, AccessErrorKind> = {
  WORKSPACE_NOT_FOUND: 'workspace',
  WORKSPACE_ACCESS_DENIED: 'workspace',
  USER_NOT_IN_WORKSPACE: 'workspace',
  THIS_WORKSPACE_IS_DISABLED: 'workspace',
  CONVERSATION_NOT_FOUND: 'conversation',
  CONVERSATION_ACCESS_DENIED: 'conversation',
}

export const isAccessCode = (text: string) => Object.hasOwn(CODES, text)

/** Null for errors that don't mean lost access, such as a firewall's page, which has no code. */
export function classifyAccessError(error: unknown): AccessErrorKind | null {
  if (!isClientError(error) || error.kind !== 'http') return null
  if (error.status !== 403 && error.status !== 404) return null
  // A listed code may sit in either field: message `Gone` with code `CONVERSATION_NOT_FOUND` gives
  // `conversation`. An unlisted code with an unlisted message gives `unknown`.
  return CODES[error.message] ?? CODES[error.code ?? ''] ?? (error.code ? 'unknown' : null)
}

/** The resource that a failed query belongs to. */
export function accessScopeOf(queryKey: QueryKey, error: AccessErrorKind): AccessScope | null {
  const key = scopesOf(queryKey)
  if (!key) return null
  const { uid, workspaceId, conversationId, folderId } = key
  // The id may be undefined here; the refusal then concerns a workspace that the key doesn't name.
  if (error === 'workspace') return { kind: 'workspace', uid, workspaceId }
  if (conversationId) return { kind: 'conversation', uid, conversationId }
  if (error === 'conversation') return null
  // Only `unknown` gets this far. The narrower resource goes first, so a refused folder isn't
  // taken for the loss of its workspace.
  if (folderId) return { kind: 'folder', uid, folderId }
  return workspaceId ? { kind: 'workspace', uid, workspaceId } : null
}

interface Scopes {
  uid: string
  workspaceId?: string
  conversationId?: string
  folderId?: string
}

/** Queries that belong to no workspace, conversation or folder have no scope. */
function scopesOf(queryKey: QueryKey): Scopes | null {
  const brain = parseBrainQueryKey(queryKey)
  // A brain key of another kind, such as a graph, ends here and isn't tried against the other
  // parsers.
  if (brain) return brain.kind === 'list' || brain.kind === 'attachment' ? brain : null
  const scopes: Scopes | null =
    parseWorkspaceQueryKey(queryKey) ??
    parseConversationQueryKey(queryKey) ??
    parseMessageQueryKey(queryKey) ??
    parseFolderQueryKey(queryKey)
  return scopes && (scopes.workspaceId || scopes.conversationId || scopes.folderId) ? scopes : null
}
