import { useService } from '@/foundation/runtime/services'
import { forgetConversationState } from '@/server-state/access/forgotten'
import { readConversation } from '@/server-state/access/readConversation'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useAuthState } from '@/session/state/useAuthState'
import { LABORATORY, NEW_CHAT_DRAFT } from './composerDrafts'
import { conversationOf, draftPlaces, moveDraft } from './draftStore'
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
  const workspaces = new Set([LABORATORY, ...(await api.getAllWorkspaces()).map(({ id }) => id)])
  for (const workspaceId of new Set(places.map((place) => place.workspaceId)))
    if (!workspaces.has(workspaceId)) await accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  const sends = useMessageSendState().lifecycle.list()
  for (const { workspaceId, conversationId } of places) {
    if (!workspaces.has(workspaceId) || conversationId === NEW_CHAT_DRAFT) continue
    const id = toCanonicalConversationId(conversationId)
    if (!id) {
      // The first question arrived, but the page closed before its conversation's new id was used.
      if (!sends.some((send) => send.conversationId === conversationId))
        forgetConversationState(conversationId, false)
      continue
    }
    // Written before the conversation had loaded, or in the laboratory of an earlier release.
    const record = id.startsWith(NEW_CHAT_DRAFT) ? { workspaceId: null } : await readConversation(uid, id)
    const home = record && (record.workspaceId ?? LABORATORY)
    if (!home || home === workspaceId) continue
    for (const at of draftPlaces(uid))
      if (at.workspaceId === workspaceId && conversationOf(at.key) === id)
        moveDraft(at, { ...at, workspaceId: home })
  }
}
