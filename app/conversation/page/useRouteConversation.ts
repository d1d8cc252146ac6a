import { whenever } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { newConversationRoute } from '@/foundation/navigation/conversationRoutes'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { forgetConversationState } from '@/server-state/access/forgotten'
import {
  isProvisionalConversationId,
  isSameConversation,
  resolveAdoptedConversationId,
  toCanonicalConversationId,
} from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useAuthState } from '@/session/state/useAuthState'

/** The conversation in the URL of the chat page, or of a laboratory's. */
export function useRouteConversation() {
  const route = useRoute()
  const router = useRouter()
  const { uid } = useAuthState()
  const { selectedConversationId: selectedId, setSelectedConversationId } = useSelectedConversation()
  const { conversationAdoptions, isKnownProvisionalConversation } = useMessageSendOperations()

  const routeId = computed(() => (typeof route.params.id === 'string' && route.params.id) || null)

  setSelectedConversationId(routeId.value)
  watch(routeId, (id) => {
    if (id !== selectedId.value) setSelectedConversationId(id)
  })

  // "New chat" while the address of a first question is still to come.
  onRepeatedNavigation((to) => {
    if (!to.params.id) setSelectedConversationId(null)
  })

  /** Opens a new conversation. */
  async function leaveConversation() {
    setSelectedConversationId(null)
    // Keeps an open overlay.
    const { hash } = router.currentRoute.value
    await router.replace({ ...newConversationRoute(router.currentRoute.value), hash })
  }

  // A new conversation whose first message was deleted, or never stored.
  whenever(
    () =>
      uid.value !== '' &&
      isProvisionalConversationId(selectedId.value) &&
      !resolveAdoptedConversationId(selectedId.value) &&
      !isKnownProvisionalConversation(selectedId.value),
    () => {
      forgetConversationState(selectedId.value!, false)
      void leaveConversation()
    },
    { immediate: true },
  )

  /** The id used as the transcript's key, which doesn't change with adoption. */
  const displayId = ref(selectedId.value)
  watch(
    selectedId,
    (next, previous) => {
      if (!isSameConversation(previous, next)) displayId.value = next
    },
    { flush: 'sync' },
  )

  /** The server-assigned id, known before the URL is updated. */
  const canonicalId = computed(() => {
    const adoption = conversationAdoptions.value.find(
      ({ provisionalConversationId }) => provisionalConversationId === selectedId.value,
    )
    return adoption?.canonicalConversationId ?? toCanonicalConversationId(selectedId.value)
  })

  return { routeId, selectedId, canonicalId, displayId, leaveConversation }
}
