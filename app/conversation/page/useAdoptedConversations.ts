import { computed, type Ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import {
  type ConversationAdoption,
  useMessageSendOperations,
} from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'

interface AdoptionOptions {
  routeId: Readonly<Ref<string | null>>
  isReady: Readonly<Ref<boolean>>
  /** Moves local state to the new id. May be called again. */
  adopt: (adoption: ConversationAdoption) => void
}

/**
 * When a new conversation gets its server-assigned id, moves draft and queue, then updates the URL without
 * remounting.
 */
export function useAdoptedConversations({ routeId, isReady, adopt }: AdoptionOptions) {
  const router = useRouter()
  const { conversationAdoptions } = useMessageSendOperations()
  const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()
  const { currentWorkspaceId } = useCurrentWorkspace()

  watch(
    [conversationAdoptions, isReady],
    () => {
      if (isReady.value) conversationAdoptions.value.forEach(adopt)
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
    [shown, currentWorkspaceId, isReady],
    ([adoption, workspaceId, ready]) => {
      if (!adoption || !ready || workspaceId !== adoption.workspaceId) return
      // Once more, for what was queued since.
      adopt(adoption)
      const id = adoption.canonicalConversationId
      setSelectedConversationId(id)
      void router.replace({ name: 'chat-id', params: { id }, hash: router.currentRoute.value.hash })
    },
    { immediate: true },
  )
}
