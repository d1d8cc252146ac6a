import type { Message } from '@api/records'
import { type Ref, watch } from 'vue'
import { useConversationSearchQuery } from '@/server-state/conversations/conversationQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import type { UnconfirmedMessage } from './composerDrafts'
import type { useLiveDraft } from './useLiveDraft'

interface ArrivedMessagesOptions extends Pick<ReturnType<typeof useLiveDraft>, 'unsent' | 'dropArrived'> {
  conversationId: Readonly<Ref<string | null>>
  /** The stored messages of the conversation. */
  history: Readonly<Ref<readonly Message[]>>
}

/** The clocks of a device and the service differ. */
const CLOCK_TOLERANCE_MS = 5_000
const SEARCHED_LENGTH = 60

/** A page can be reloaded before a message is confirmed: its returned text goes when the service turns out to hold it. */
export function useArrivedMessages({ unsent, dropArrived, conversationId, history }: ArrivedMessagesOptions) {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const wordsOf = ({ content }: UnconfirmedMessage) => content.split('\n')[0]!.slice(0, SEARCHED_LENGTH)
  const isSince = ({ sentAt }: UnconfirmedMessage, createdAt: string) =>
    Date.parse(createdAt) > Date.parse(sentAt) - CLOCK_TOLERANCE_MS

  // The first message of a conversation whose id was never learned.
  const { data: begun } = useConversationSearchQuery(currentWorkspaceId, () =>
    !conversationId.value && unsent.value[0] ? wordsOf(unsent.value[0]) : '',
  )
  watch(
    [unsent, history, begun],
    () => {
      if (!unsent.value.length) return
      dropArrived((message) =>
        conversationId.value
          ? history.value.some(
              ({ role, content, createdAt }) =>
                role === 'USER' && content.trim() === message.content.trim() && isSince(message, createdAt),
            )
          : !!begun.value?.some(({ createdAt }) => isSince(message, createdAt)),
      )
    },
    { immediate: true },
  )
}
