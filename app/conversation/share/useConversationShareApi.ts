import { useService } from '@/foundation/runtime/services'

/** Public, read-only copies of conversations. */
export function useConversationShareApi() {
  const api = useService('$api')
  return {
    get: (shareId: string, options?: { signal?: AbortSignal }) => api.getConversationShare(shareId, options),
    create: (conversationId: string) => api.createConversationShare(conversationId),
    fork: (shareId: string, workspaceId: string) => api.forkConversationShare(shareId, { workspaceId }),
  }
}
