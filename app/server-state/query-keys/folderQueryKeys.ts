import type { QueryKey } from '@tanstack/vue-query'
import { idPart, isId, type OptionalId, readQueryKey, userPart } from './queryKeyParts'

const DOMAIN = 'folder'
const byUser = (uid: OptionalId) => [DOMAIN, userPart(uid)] as const

export const folderQueryKeys = {
  all: [DOMAIN] as const,
  byUser,
  list: (uid: OptionalId, workspaceId: OptionalId) => [...byUser(uid), 'list', idPart(workspaceId)] as const,
}

export interface FolderQueryKeyInfo {
  kind: 'list'
  uid: string
  workspaceId: string
}

export function parseFolderQueryKey(queryKey: QueryKey): FolderQueryKeyInfo | null {
  const key = readQueryKey(queryKey, DOMAIN)
  if (!key) return null
  const [kind, workspaceId] = key.rest
  return kind === 'list' && isId(workspaceId) ? { kind, uid: key.uid, workspaceId } : null
}
