import type { Message } from '@api/records'
import { type Ref, watch } from 'vue'
import { useConversationSearchQuery } from '@/server-state/conversations/conversationQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import type { UnconfirmedMessage } from './composerDrafts'
import type { useLiveDraft } from './useLiveDraft'

type LiveDraft = ReturnType<typeof useLiveDraft>

interface ArrivedMessagesOptions extends Pick<LiveDraft, 'unsent' | 'dropArrived'> {
  /** The stored messages of the conversation. */
  history: Readonly<Ref<readonly Message[]>>
  /** Whether the message began a conversation whose id was never learned. */
  hasBegun?: (message: UnconfirmedMessage) => boolean
}

/** Tolerance for clock differences between client and server. */
const CLOCK_TOLERANCE_MS = 5_000
const SEARCHED_LENGTH = 60

export const isSince = ({ sentAt }: UnconfirmedMessage, { createdAt }: { createdAt: string }) =>
  Date.parse(createdAt) > Date.parse(sentAt) - CLOCK_TOLERANCE_MS

/**
 * Removes messages from the draft that turn out to be stored. They came back because the page closed
 * before they were confirmed.
 */
export function useArrivedMessages({ unsent, dropArrived, history, hasBegun }: ArrivedMessagesOptions) {
  const isStored = (message: UnconfirmedMessage) =>
    history.value.some(
      (stored) =>
        stored.role === 'USER' &&
        stored.content.trim() === message.content.trim() &&
        isSince(message, stored),
    )
  watch(
    () => unsent.value.filter((message) => isStored(message) || hasBegun?.(message)),
    (arrived) => dropArrived((message) => arrived.includes(message)),
    { immediate: true },
  )
}

/** Finds conversations by the text of their first message. */
export function useBegunChats(unsent: LiveDraft['unsent'], conversationId: Readonly<Ref<string | null>>) {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { data: begun, isPlaceholderData } = useConversationSearchQuery(currentWorkspaceId, () => {
    const words = unsent.value[0]?.content.split('\n')[0] ?? ''
    return conversationId.value ? '' : words.slice(0, SEARCHED_LENGTH)
  })
  return (message: UnconfirmedMessage) =>
    !conversationId.value &&
    !isPlaceholderData.value &&
    !!begun.value?.some((conversation) => isSince(message, conversation))
}
