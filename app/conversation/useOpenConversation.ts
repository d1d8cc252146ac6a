import { computed, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { isProvisionalConversationId, toCanonicalConversationId } from '../server-state/conversationIds'
import { useConversationQuery } from '../server-state/conversationQueries'
import { flattenMessagePages, useMessageHistoryQuery } from '../server-state/useMessageHistoryQuery'
import { useMessageSendOperations } from '../server-state/useMessageSendOperations'
import { useRealtime } from '../server-state/useRealtime'
import { useSelectedConversation } from '../server-state/useSelectedConversation'
import { useAuthState } from '../session/useAuthState'

/** The conversation that the address names, with its messages, from the first keystroke on. */
export function useOpenConversation() {
  const route = useRoute()
  const router = useRouter()
  const { uid } = useAuthState()
  const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()
  const { conversationAdoptions, isKnownProvisionalConversation, presentedMessages } =
    useMessageSendOperations()
  const realtime = useRealtime()

  const routeId = computed(() => (route.name === 'chat-id' ? String(route.params.id ?? '') || null : null))
  const { data: conversation } = useConversationQuery(selectedConversationId)
  const history = useMessageHistoryQuery(
    () => conversation.value?.workspaceId,
    selectedConversationId,
    () => conversation.value?.status,
  )
  const messages = computed(() =>
    presentedMessages(flattenMessagePages(history.data.value), selectedConversationId.value, uid.value),
  )

  function open(id: string | null) {
    setSelectedConversationId(id)
    if (id !== routeId.value) void router.replace({ name: 'chat-id', params: id ? { id } : {} })
  }

  /** A conversation that was begun here goes on under the service's name as soon as it has one. */
  const conversationToOpen = computed(() => {
    const id = routeId.value
    if (!isProvisionalConversationId(id)) return id
    const adoption = conversationAdoptions.value.find(
      ({ provisionalConversationId }) => provisionalConversationId === id,
    )
    return adoption?.canonicalConversationId ?? (isKnownProvisionalConversation(id) ? id : null)
  })
  watch(conversationToOpen, open, { immediate: true })
  watch(selectedConversationId, (id) => realtime.setActiveConversation(toCanonicalConversationId(id)), {
    immediate: true,
  })

  return { conversationId: selectedConversationId, conversation, history, messages }
}
