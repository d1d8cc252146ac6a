import type { QueryKey } from '@tanstack/vue-query'

/** The scope is the conversation's workspace, or `council` and `research` for the laboratory's. */
export const messageQueryKeys = {
  all: ['message'] as const,
  byUser: (uid: string) => ['message', uid] as const,
  histories: (uid: string) => ['message', uid, 'history'] as const,
  workspaceHistories: (uid: string, scope: string) => ['message', uid, 'history', scope] as const,
  history: (uid: string, scope: string, conversationId: string) =>
    ['message', uid, 'history', scope, conversationId] as const,
}

export function parseMessageQueryKey(queryKey: QueryKey) {
  const [domain, uid, kind, workspaceId, conversationId] = queryKey
  const isHistory = domain === 'message' && kind === 'history'
  if (!isHistory || !isId(uid) || !isId(workspaceId) || !isId(conversationId)) return null
  return { kind, uid, workspaceId, conversationId }
}

function isId(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}
