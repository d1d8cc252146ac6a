import type { Conversation } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { isCouncilConversationCached } from '@/server-state/laboratory/council'
import { isResearchConversationCached } from '@/server-state/laboratory/research'
import { useAuthState } from '@/session/state/useAuthState'

/** Where a conversation is shown: those of the laboratory have pages of their own. */
export function useConversationPath() {
  const queryClient = useService('$queryClient')
  const { uid } = useAuthState()

  return (conversationId: string, conversation: Conversation | undefined) => {
    const isCachedIn = (list: typeof isCouncilConversationCached) =>
      uid.value !== '' && list(queryClient, uid.value, conversationId)
    if (isCachedIn(isResearchConversationCached)) return `/laboratory/agentic-research/${conversationId}`
    const isOutsideWorkspaces = conversation?.id === conversationId && !conversation.workspaceId
    if (isCachedIn(isCouncilConversationCached) || isOutsideWorkspaces)
      return `/laboratory/council/${conversationId}`
    return `/chat/${conversationId}`
  }
}
