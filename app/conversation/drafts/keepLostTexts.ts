import { onConversationForgotten, onWorkspaceForgotten } from '@/server-state/access/forgotten'
import type { SendOperation } from '@/server-state/sending/sendLifecycle'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useAuthState } from '@/session/state/useAuthState'
import { draftOfMessage } from './composerDrafts'
import { LABORATORY } from './storedTexts'
import { useTexts } from './textStore'

interface Place {
  workspaceId: string
  conversationId: string
}

interface Loss {
  isGone: (place: Place) => boolean
  isOwnDeletion: boolean
  /** The conversation's. */
  title?: string
}

/**
 * When others take a conversation or workspace away, all texts that were not sent become kept texts. When
 * their writer deletes it, they go with it.
 */
export function keepLostTexts() {
  onConversationForgotten((conversationId, isOwnDeletion, title) =>
    forget({ isGone: (place) => place.conversationId === conversationId, isOwnDeletion, title }),
  )
  onWorkspaceForgotten(({ workspaceId, isOwnDeletion }) =>
    forget({ isGone: (place) => place.workspaceId === workspaceId, isOwnDeletion }),
  )
}

const placeOf = ({ snapshot, conversationId }: SendOperation): Place => ({
  workspaceId: snapshot.laboratory ? LABORATORY : snapshot.workspaceId,
  conversationId,
})

/** Where the person's texts stand, except kept ones. */
export function placesOfTexts(): Place[] {
  const drafts = useTexts().texts.value.flatMap(({ place, kept }) => (kept ? [] : place))
  const sends = useMessageSendState().lifecycle.list()
  const places = [...drafts, ...sends.map(placeOf)]
  return [...new Map(places.map((place) => [`${place.workspaceId}:${place.conversationId}`, place])).values()]
}

function forget({ isGone, isOwnDeletion, title }: Loss) {
  const { uid } = useAuthState()
  const texts = useTexts()
  if (isOwnDeletion) texts.remove(({ place, kept }) => !kept && isGone(place))
  else texts.lose(({ place }) => isGone(place), title)

  const sends = useMessageSendState()
  for (const operation of sends.lifecycle.list()) {
    const { localMessageId, status, snapshot } = operation
    const place = placeOf(operation)
    if (status === 'ACKNOWLEDGED' || !isGone(place)) continue
    if (!isOwnDeletion)
      texts.keep(localMessageId, { uid: uid.value, ...place }, draftOfMessage(snapshot), title)
    sends.remove(localMessageId)
  }
}
