import { computed } from 'vue'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useAuthState } from '@/session/state/useAuthState'
import type { DraftPlace } from './composerDrafts'

/** Where a text belongs that is written on the open page. */
export function usePagePlace(newKey: string) {
  const { uid } = useAuthState()
  const { selectedConversationId } = useSelectedConversation()
  const workspaceId = useDraftWorkspaceId()
  return computed<DraftPlace | null>((previous = null) => {
    const place = {
      uid: uid.value,
      workspaceId: workspaceId.value ?? '',
      key: selectedConversationId.value ?? newKey,
    }
    const isSame = place.uid === previous?.uid && place.key === previous.key
    // When the session ends, the draft stays with its old place.
    const isUnknown = !place.uid || (isSame && !place.workspaceId)
    return isUnknown || (isSame && place.workspaceId === previous.workspaceId) ? previous : place
  })
}

/** The conversation's workspace, since the workspace switcher changes the current one first. */
function useDraftWorkspaceId() {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const { data: conversation } = useConversationQuery(selectedConversationId, false)
  const { lifecycle } = useMessageSendState()
  return computed(() => {
    const id = selectedConversationId.value
    const stored = conversation.value?.id === id ? conversation.value : undefined
    const sent = lifecycle.list().find(({ conversationId }) => conversationId === id)?.snapshot
    return (stored ?? sent)?.workspaceId || currentWorkspaceId.value
  })
}
