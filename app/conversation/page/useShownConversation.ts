import type { ClientError } from '@api/ClientError'
import { whenever } from '@vueuse/core'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { useService } from '@/foundation/runtime/services'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { buildProvisionalConversationRow } from '@/server-state/conversations/provisionalRows'
import { flattenMessagePages } from '@/server-state/messages/historyPages'
import { useMessageHistoryQuery } from '@/server-state/messages/useMessageHistoryQuery'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useAuthState } from '@/session/state/useAuthState'
import { useActiveConversationReport } from './useActiveConversationReport'
import { useConversationModelAdoption } from './useConversationModelAdoption'
import { useRouteConversation } from './useRouteConversation'
import { useSidebarFollowing } from './useSidebarFollowing'

export type ShownConversation = ReturnType<typeof useShownConversation>

/** The conversation in the chat page's URL, with details and messages. */
export function useShownConversation() {
  const router = useRouter()
  const { uid } = useAuthState()
  const { operations, presentedMessages } = useMessageSendOperations()
  const address = useRouteConversation()
  const { selectedId, canonicalId } = address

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
    ...address,
    beginning,
    detail,
    history,
    /** The query that blocks the transcript. Messages are only requested after the details. */
    reading: computed(() => (detail.value ? history : detailQuery)),
    messages: computed(() =>
      presentedMessages(flattenMessagePages(history.data.value), selectedId.value, uid.value),
    ),
  }
}
