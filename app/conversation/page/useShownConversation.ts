import type { ClientError } from '@api/ClientError'
import { whenever } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { useService } from '@/foundation/runtime/services'
import { forgetConversationState } from '@/server-state/access/forgotten'
import {
  isProvisionalConversationId,
  isSameConversation,
  resolveAdoptedConversationId,
  toCanonicalConversationId,
} from '@/server-state/conversations/conversationIds'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { buildProvisionalConversationRow } from '@/server-state/conversations/provisionalRows'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { flattenMessagePages } from '@/server-state/messages/historyPages'
import { useMessageHistoryQuery } from '@/server-state/messages/useMessageHistoryQuery'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useAuthState } from '@/session/state/useAuthState'
import { useActiveConversationReport } from './useActiveConversationReport'
import { useConversationModelAdoption } from './useConversationModelAdoption'
import { useSidebarFollowing } from './useSidebarFollowing'

export type ShownConversation = ReturnType<typeof useShownConversation>

/** The conversation in the chat page's URL, with details and messages. */
export function useShownConversation() {
  const route = useRoute()
  const router = useRouter()
  const { uid } = useAuthState()
  const { selectedConversationId: selectedId, setSelectedConversationId } = useSelectedConversation()
  const { operations, conversationAdoptions, isKnownProvisionalConversation, presentedMessages } =
    useMessageSendOperations()

  const routeId = computed(() => (typeof route.params.id === 'string' && route.params.id) || null)

  setSelectedConversationId(routeId.value)
  watch(routeId, (id) => {
    if (id !== selectedId.value) setSelectedConversationId(id)
  })

  // "New chat" while the address of a first question is still to come.
  onRepeatedNavigation((to) => {
    if (!to.params.id) setSelectedConversationId(null)
  })

  /** Opens a new chat. */
  async function leaveConversation() {
    setSelectedConversationId(null)
    // Keeps an open overlay.
    await router.replace({ path: '/chat', hash: router.currentRoute.value.hash })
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

  const detailQuery = useConversationQuery(canonicalId)
  const detail = computed(() =>
    detailQuery.data.value?.id === canonicalId.value ? detailQuery.data.value : undefined,
  )
  const history = useMessageHistoryQuery(
    () => detail.value?.workspaceId,
    canonicalId,
    () => detail.value?.status,
  )

  // Conversations without a workspace belong to the laboratory. Its pages redirect to the right one.
  whenever(
    () => detail.value && !detail.value.workspaceId,
    () => router.replace({ name: CONVERSATION_ROUTES.council, params: { id: canonicalId.value } }),
    { immediate: true },
  )

  // An address left by whoever was signed in before, or sent by somebody from another workspace.
  whenever(
    () => !detail.value && (detailQuery.error.value as ClientError | null)?.code === 'USER_NOT_IN_WORKSPACE',
    () => useService('$accessLossReconciler').handleConversationAccessLost(uid.value, canonicalId.value!),
    { immediate: true },
  )

  useActiveConversationReport(canonicalId)
  useConversationModelAdoption({
    selectedId,
    canonicalId,
    isLoaded: () => detail.value !== undefined,
    history,
  })
  /** The first question of a conversation that the service doesn't know yet. */
  const beginning = computed(() =>
    operations.value.find(
      ({ conversationId, snapshot }) => conversationId === selectedId.value && !snapshot.conversationId,
    ),
  )
  useSidebarFollowing(
    () => detail.value ?? (beginning.value && buildProvisionalConversationRow(beginning.value)),
  )

  return {
    routeId,
    selectedId,
    canonicalId,
    displayId,
    detail,
    history,
    leaveConversation,
    /** The query that blocks the transcript. Messages are only requested after the details. */
    reading: computed(() => (detail.value ? history : detailQuery)),
    messages: computed(() =>
      presentedMessages(flattenMessagePages(history.data.value), selectedId.value, uid.value),
    ),
  }
}
