import { onConversationForgotten, onWorkspaceForgotten } from '@/server-state/access/forgotten'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useAuthState } from '@/session/state/useAuthState'
import { useQueueStore } from '../sending/queueStore'
import { type Draft, draftOfMessage, draftOfSubmission } from './composerDrafts'
import { conversationOf, deleteDrafts, draftPlaces, keepLostDrafts, keepText } from './draftStore'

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

/** Where the person's texts stand, except kept ones. */
export function placesOfTexts(uid: string): Place[] {
  const drafts = draftPlaces(uid).map(({ workspaceId, key }) => ({
    workspaceId,
    conversationId: conversationOf(key),
  }))
  const sends = useMessageSendState().lifecycle.list()
  const sent = sends.map(({ snapshot: { workspaceId }, conversationId }) => ({ workspaceId, conversationId }))
  const places = [...drafts, ...useQueueStore().queue.value, ...sent]
  return [...new Map(places.map((place) => [`${place.workspaceId}:${place.conversationId}`, place])).values()]
}

function forget({ isGone, isOwnDeletion, title }: Loss) {
  const { uid } = useAuthState()
  const keep = (id: string, draft: Draft, { workspaceId, conversationId }: Place) => {
    if (!isOwnDeletion) keepText({ uid: uid.value, workspaceId, key: conversationId }, draft, { id, title })
  }

  const isLost = (place: { workspaceId: string; key: string }) =>
    isGone({ workspaceId: place.workspaceId, conversationId: conversationOf(place.key) })
  if (isOwnDeletion) deleteDrafts(isLost)
  else keepLostDrafts(isLost, title)

  const queue = useQueueStore()
  for (const item of queue.queue.value.filter(isGone)) {
    keep(item.id, draftOfSubmission(item.submission), item)
    queue.remove(item.id)
  }

  const sends = useMessageSendState()
  for (const { localMessageId, conversationId, status, snapshot } of sends.lifecycle.list()) {
    const place = { workspaceId: snapshot.workspaceId, conversationId }
    if (status === 'ACKNOWLEDGED' || !isGone(place)) continue
    keep(localMessageId, draftOfMessage(snapshot), place)
    sends.remove(localMessageId)
  }
}
