import { useService } from '@/foundation/runtime/services'
import { forgetConversationState } from '@/server-state/access/forgotten'
import { readConversation } from '@/server-state/access/readConversation'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useAuthState } from '@/session/state/useAuthState'
import { keepLostTexts, placesOfTexts } from './keepLostTexts'
import { isNew, LABORATORY } from './storedTexts'
import { useTexts } from './textStore'

/**
 * Conversations and workspaces may have been taken away while the app was closed. A refusal then ends
 * their texts' stay like any other loss of access.
 */
export async function findLostPlaces() {
  keepLostTexts()
  const uid = useAuthState().uid.value
  const api = useService('$api')
  const accessLoss = useService('$accessLossReconciler')
  const places = placesOfTexts()
  const workspaces = new Set([LABORATORY, ...(await api.getAllWorkspaces()).map(({ id }) => id)])
  for (const workspaceId of new Set(places.map((place) => place.workspaceId)))
    if (!workspaces.has(workspaceId)) await accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  const sends = useMessageSendState().lifecycle.list()
  for (const { workspaceId, conversationId } of places) {
    if (!workspaces.has(workspaceId) || isNew({ conversationId })) continue
    const id = toCanonicalConversationId(conversationId)
    if (!id) {
      // The first question arrived, but the page closed before its conversation's new id was used.
      if (!sends.some((send) => send.conversationId === conversationId))
        forgetConversationState(conversationId, false)
      continue
    }
    // It may have been written before the conversation had loaded.
    const record = await readConversation(uid, id)
    const home = record && (record.workspaceId ?? LABORATORY)
    const place = { uid, workspaceId, conversationId }
    if (home && home !== workspaceId) useTexts().move(place, { ...place, workspaceId: home })
  }
}
