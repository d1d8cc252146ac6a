import { useService } from '@/foundation/runtime/services'
import { readConversation } from '@/server-state/access/readConversation'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { laboratoryKeysOf } from '@/server-state/query-keys/laboratoryQueryKeys'
import {
  forgetConversationState,
  onConversationForgotten,
  onWorkspaceForgotten,
} from '@/server-state/removal/forgotten'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useAuthState } from '@/session/state/useAuthState'
import { draftOfMessage } from './draftContent'
import { useUnsentTexts } from './unsentStore'
import { NEW_CHAT, type Place } from './unsentText'

const READS_AT_ONCE = 5

type Conversation = Pick<Place, 'workspaceId' | 'conversationId'>

interface Loss {
  isGone: (place: Conversation) => boolean
  isOwnDeletion: boolean
  /** The conversation's. */
  title?: string
}

/**
 * When others take a conversation or workspace away, all texts that were not sent become kept texts. When
 * their writer deletes it, they go with it.
 */
export function followLostPlaces() {
  onConversationForgotten((conversationId, isOwnDeletion, title) =>
    settle({ isGone: (place) => place.conversationId === conversationId, isOwnDeletion, title }),
  )
  onWorkspaceForgotten(({ workspaceId, isOwnDeletion }) =>
    settle({ isGone: (place) => place.workspaceId === workspaceId, isOwnDeletion }),
  )
  return findLostPlaces()
}

function settle({ isGone, isOwnDeletion, title }: Loss) {
  const { uid } = useAuthState()
  const unsent = useUnsentTexts()
  if (isOwnDeletion) unsent.remove(({ place, kept }) => !kept && isGone(place))
  else unsent.lose(({ place }) => isGone(place), title)

  const sends = useMessageSendState()
  for (const { localMessageId, conversationId, status, snapshot } of sends.lifecycle.list()) {
    const place = { uid: uid.value, workspaceId: snapshot.workspaceId, conversationId }
    if (status === 'ACKNOWLEDGED' || !isGone(place)) continue
    if (!isOwnDeletion) unsent.keep(localMessageId, place, draftOfMessage(snapshot), title)
    sends.remove(localMessageId)
  }
}

/**
 * Conversations and workspaces may have been taken away while the app was closed. A refusal then ends
 * their texts' stay like any other loss of access.
 */
async function findLostPlaces() {
  const uid = useAuthState().uid.value
  const accessLoss = useService('$accessLossReconciler')
  const places = conversationsWithTexts()
  const workspaces = (await useService('$api').getAllWorkspaces()).map(({ id }) => id)
  const isKnown = (workspaceId: string) =>
    ['', ...workspaces].includes(workspaceId) || laboratoryKeysOf(workspaceId) !== undefined
  for (const workspaceId of new Set(places.map((place) => place.workspaceId)))
    if (!isKnown(workspaceId)) await accessLoss.handleWorkspaceAccessLost(uid, workspaceId)
  const sends = useMessageSendState().lifecycle.list()
  async function check({ workspaceId, conversationId }: Conversation) {
    if (!isKnown(workspaceId) || conversationId === NEW_CHAT) return
    const id = toCanonicalConversationId(conversationId)
    if (!id) {
      // The first question arrived, but the page closed before its conversation's new id was used.
      if (!sends.some((send) => send.conversationId === conversationId))
        forgetConversationState(conversationId, false)
      return
    }
    // It may have been written before the conversation had loaded.
    const home = (await readConversation(uid, id))?.workspaceId
    const place = { uid, workspaceId, conversationId }
    if (home && home !== workspaceId) useUnsentTexts().move(place, { ...place, workspaceId: home })
  }
  for (let next = 0; next < places.length; next += READS_AT_ONCE)
    await Promise.all(places.slice(next, next + READS_AT_ONCE).map(check))
}

/** Where the person's texts stand, except kept ones. */
function conversationsWithTexts(): Conversation[] {
  const written = useUnsentTexts().all.value.flatMap(({ place, kept }) => (kept ? [] : place))
  const sent = useMessageSendState()
    .lifecycle.list()
    .map(({ snapshot: { workspaceId }, conversationId }) => ({ workspaceId, conversationId }))
  const places = [...written, ...sent]
  return [...new Map(places.map((place) => [`${place.workspaceId}:${place.conversationId}`, place])).values()]
}
