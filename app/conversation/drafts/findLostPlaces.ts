import { useService } from '@/foundation/runtime/services'
import { isProvisionalConversationId } from '@/server-state/conversations/conversationIds'
import { conversationQueryKeys } from '@/server-state/conversations/conversationQueryKeys'
import { useAuthState } from '@/session/state/useAuthState'
import { NEW_CHAT_DRAFT } from './composerDrafts'
import { placesOfTexts } from './keepLostTexts'

/**
 * Conversations and workspaces may have been taken away while the app was closed. A refusal then ends
 * their texts' stay like any other loss of access.
 */
export async function findLostPlaces() {
  const uid = useAuthState().uid.value
  const api = useService('$api')
  const accessLoss = useService('$accessLossReconciler')
  const places = placesOfTexts(uid)
  const workspaces = new Set((await api.getAllWorkspaces()).map(({ id }) => id))
  for (const workspaceId of new Set(places.map((place) => place.workspaceId)))
    if (!workspaces.has(workspaceId)) await accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  for (const { workspaceId, conversationId } of places) {
    const isNew = conversationId.startsWith(NEW_CHAT_DRAFT) || isProvisionalConversationId(conversationId)
    if (isNew || !workspaces.has(workspaceId)) continue
    await api
      .getSingleConversation(conversationId)
      .catch((error) =>
        accessLoss.onQueryCacheError(error, { queryKey: conversationQueryKeys.detail(uid, conversationId) }),
      )
  }
}
