import { whenever } from '@vueuse/core'
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import {
  CONVERSATION_ROUTES,
  newConversationRoute,
  surfaceOfRoute,
} from '@/foundation/navigation/conversationRoutes'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isRouteChangePending } from '@/foundation/navigation/pendingRouteChange'
import {
  isProvisionalConversationId,
  isSameConversation,
  resolveAdoptedConversationId,
  toCanonicalConversationId,
} from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { forgetConversationState } from '@/server-state/removal/forgotten'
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
  onScopeDispose(() => setSelectedConversationId(null))

  // "New chat" while the address of a first question is still to come.
  onRepeatedNavigation((to) => {
    if (!to.params.id) setSelectedConversationId(null)
  })

  /** Shows the page's new conversation under its id, without remounting. Keeps an open overlay. */
  function enterConversation(id: string) {
    setSelectedConversationId(id)
    const { hash } = router.currentRoute.value
    const name = CONVERSATION_ROUTES[surfaceOfRoute(router.currentRoute.value)]
    void router.replace({ name, params: { id }, hash })
  }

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
    const id = selectedId.value
    const adoption = conversationAdoptions.value.find(
      ({ provisionalConversationId }) => provisionalConversationId === id,
    )
    if (adoption) return adoption.canonicalConversationId
    // Before its first message is confirmed, a new conversation can't be read.
    if (!id || isKnownProvisionalConversation(id)) return null
    return resolveAdoptedConversationId(id) ?? toCanonicalConversationId(id)
  })
  watch(
    () => !isRouteChangePending() && selectedId.value === routeId.value && canonicalId.value,
    (id) => {
      if (id && id !== selectedId.value) enterConversation(id)
    },
    { immediate: true },
  )

  return {
    selectedId,
    canonicalId,
    displayId,
    enterConversation,
    leaveConversation,
  }
}
