import { computed, type Ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useUnsentTexts } from '@/composer/drafts/unsentStore'
import { CONVERSATION_ROUTES, surfaceOfRoute } from '@/foundation/navigation/conversationRoutes'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'

interface AdoptionOptions {
  routeId: Readonly<Ref<string | null>>
  isReady: Readonly<Ref<boolean>>
  /** Where the page's conversations belong. Default: the current workspace. */
  workspaceId?: Readonly<Ref<string | null>>
}

/**
 * When a new conversation gets its server-assigned id, moves its unsent texts, then updates the URL without
 * remounting.
 */
export function useAdoptedConversations({
  routeId,
  isReady,
  workspaceId: ownWorkspaceId = useCurrentWorkspace().currentWorkspaceId,
}: AdoptionOptions) {
  const router = useRouter()
  const unsent = useUnsentTexts()
  const { conversationAdoptions } = useMessageSendOperations()
  const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()

  watch(
    [conversationAdoptions, isReady],
    () => {
      if (isReady.value) unsent.adopt(conversationAdoptions.value)
    },
    { immediate: true },
  )

  const shown = computed(() =>
    selectedConversationId.value === routeId.value
      ? conversationAdoptions.value.find(
          ({ provisionalConversationId }) => provisionalConversationId === routeId.value,
        )
      : undefined,
  )
  watch(
    [shown, ownWorkspaceId, isReady],
    ([adoption, workspaceId, ready]) => {
      if (!adoption || !ready || workspaceId !== adoption.workspaceId) return
      // Once more, for what was queued since.
      unsent.adopt([adoption])
      const id = adoption.canonicalConversationId
      setSelectedConversationId(id)
      const route = router.currentRoute.value
      void router.replace({
        name: CONVERSATION_ROUTES[surfaceOfRoute(route)],
        params: { id },
        hash: route.hash,
      })
    },
    { immediate: true },
  )
}
