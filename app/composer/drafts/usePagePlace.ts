import { computed } from 'vue'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { readLastConfirmedUid } from '@/session/state/optimisticIdentity'
import { useAuthState } from '@/session/state/useAuthState'
import { NEW_CHAT, type Place } from './unsentText'

/** Where a text belongs that is written on the open page. `laboratory` is the name of the page's. */
export function usePagePlace(laboratory?: string) {
  const { uid } = useAuthState()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const knownWorkspaceId = useKnownWorkspaceId()
  return computed<Place | null>((previous = null) => {
    // While the session can't be read, texts are kept for whoever was here last.
    const owner = uid.value || readLastConfirmedUid()
    const conversationId = selectedConversationId.value ?? NEW_CHAT
    const isSamePage = owner === previous?.uid && conversationId === previous.conversationId
    // Until a conversation has loaded, its workspace is taken for the current one.
    const guess = (isSamePage && previous.workspaceId) || currentWorkspaceId.value || ''
    const workspaceId = laboratory ?? (knownWorkspaceId.value || guess)
    // When the session ends, the draft stays with its old place.
    const isSame = !owner || (isSamePage && workspaceId === previous.workspaceId)
    return isSame ? previous : { uid: owner, workspaceId, conversationId }
  })
}

/** The open conversation's workspace, since the switcher changes the current one first. */
function useKnownWorkspaceId() {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const { data: conversation } = useConversationQuery(selectedConversationId, false)
  const { lifecycle } = useMessageSendState()
  return computed(() => {
    const id = selectedConversationId.value
    if (!id) return currentWorkspaceId.value
    const stored = conversation.value?.id === id ? conversation.value : undefined
    const sent = lifecycle.list().find(({ conversationId }) => conversationId === id)?.snapshot
    return (stored ?? sent)?.workspaceId
  })
}
