import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useActiveConversationReport } from '@/conversation/page/useActiveConversationReport'
import { useRouteConversation } from '@/conversation/page/useRouteConversation'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { flattenConversationPages } from '@/server-state/conversations/conversationPages'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { flattenLabHistory } from '@/server-state/laboratory/createLaboratory'
import { useConversationSurface } from '@/server-state/laboratory/useConversationSurface'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useAuthState } from '@/session/state/useAuthState'
import type { LabDescription } from './LabDescription'

export type ShownLabConversation = ReturnType<typeof useLabConversation>

/** The conversation in a lab page's URL, with status and messages. */
export function useLabConversation(lab: LabDescription) {
  const router = useRouter()
  const { uid } = useAuthState()
  const { presentedMessages } = useMessageSendOperations()
  const address = useRouteConversation()
  const { selectedId, canonicalId } = address

  const { data: record } = useConversationQuery(canonicalId)
  const { data: list, isLoading: isListLoading } = lab.data.useConversationsQuery()
  const conversation = computed(() =>
    record.value?.id === canonicalId.value
      ? record.value
      : flattenConversationPages(list.value).find(({ id }) => id === canonicalId.value),
  )
  const historyQuery = lab.data.useConversationHistoryQuery(canonicalId, () => conversation.value?.status)

  // The address names a conversation of the other lab, or of the chat.
  const surface = useConversationSurface(conversation)
  watch(
    surface,
    (home) => {
      if (!home || home === lab.id) return
      void router.replace({ name: CONVERSATION_ROUTES[home], params: { id: canonicalId.value } })
    },
    { immediate: true },
  )

  useActiveConversationReport(canonicalId, { room: false })

  return {
    ...address,
    conversation,
    historyQuery,
    /** A sent question is told from earlier ones by the newest that was known. */
    isLoading: () => (canonicalId.value ? historyQuery.isLoading : isListLoading).value,
    messages: computed(() =>
      presentedMessages(flattenLabHistory(historyQuery.data.value), selectedId.value, uid.value),
    ),
  }
}
