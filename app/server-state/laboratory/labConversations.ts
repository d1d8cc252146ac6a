import type { Lab } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { useService } from '@/foundation/runtime/services'
import { markOwnDeletion } from '../access/ownDeletions'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import {
  anticipateConversationFields,
  anticipateConversationRemoval,
} from '../conversations/anticipateConversation'
import { dropConversation } from '../conversations/conversationRemoval'
import { councilQueryKeys, researchQueryKeys } from './laboratoryQueryKeys'

export function useRenameLabConversationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ conversationId: string; title: string }>({
    request: (api, { conversationId, title }) => api.updateConversation(conversationId, { title }),
    anticipate: (uid, { conversationId, title }) =>
      anticipateConversationFields(queryClient, uid, conversationId, { title }),
  })
}

/** Takes the new state of the pin. */
export function useToggleLabConversationPinMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ conversationId: string; isPinned: boolean }>({
    request: (api, { conversationId }) => api.prioritizeConversation(conversationId),
    anticipate: (uid, { conversationId, isPinned }) =>
      anticipateConversationFields(queryClient, uid, conversationId, {
        isPinned,
        pinnedAt: isPinned ? new Date().toISOString() : null,
      }),
  })
}

export function useDeleteLabConversationMutation() {
  const queryClient = useService('$queryClient')
  const persistence = useService('$persistence')
  return usePrivateMutation<{ conversationId: string }>({
    request: (api, { conversationId }) => api.deleteConversation(conversationId),
    anticipate: (uid, { conversationId }) =>
      markOwnDeletion(conversationId, anticipateConversationRemoval(queryClient, uid, conversationId)),
    succeed: (uid, _, { conversationId }) => dropConversation(queryClient, persistence, uid, conversationId),
  })
}

/** The key of the list that holds a lab's conversations, when the parent is one of the person's labs. */
export function findLabConversations(queryClient: QueryClient, uid: string, parentId: string) {
  return [councilQueryKeys, researchQueryKeys]
    .find((keys) => queryClient.getQueryData<Lab | null>(keys.lab(uid))?.id === parentId)
    ?.conversations(uid)
}
