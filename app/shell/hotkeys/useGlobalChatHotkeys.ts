import { useRouter } from 'vue-router'
import { useConversationActions } from '@/conversation/dialogs/useConversationActions'
import { useConversationHotkeyState } from '@/conversation/dialogs/useConversationHotkeyState'
import { nextLocale } from '@/foundation/i18n/i18n'
import { isLaboratoryRoute } from '@/foundation/navigation/conversationRoutes'
import { useChooseLanguage } from '@/server-state/account/useChooseLanguage'
import { isProvisionalConversationId } from '@/server-state/conversations/conversationIds'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspacePermissions } from '@/server-state/workspaces/useWorkspacePermissions'
import { useWorkspaceQuery } from '@/server-state/workspaces/workspaceQueries'
import { useAuthState } from '@/session/state/useAuthState'
import { useGlobalHotkeys } from './useGlobalHotkeys'

/** Keys that work with what a signed-in user has. */
export function useGlobalChatHotkeys() {
  const router = useRouter()
  const { selectedConversationId } = useSelectedConversation()
  const { orderedConversationIds, conversationHotkeyRoute } = useConversationHotkeyState()
  const { confirmDelete, isDeleting } = useConversationActions()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { data: workspace } = useWorkspaceQuery(currentWorkspaceId)
  const { canManage } = useWorkspacePermissions(workspace)
  const { data: conversation } = useConversationQuery(selectedConversationId)
  const { isAuthenticated } = useAuthState()
  const { chooseLanguage } = useChooseLanguage()

  function step(by: -1 | 1) {
    const ids = orderedConversationIds.value
    const current = ids.indexOf(selectedConversationId.value ?? '')
    const id = current < 0 ? ids.at(by > 0 ? 0 : -1) : ids[current + by]
    if (id && id !== selectedConversationId.value) {
      void router.push({ name: conversationHotkeyRoute.value, params: { id } })
    }
  }

  function deleteSelected() {
    const id = selectedConversationId.value
    if (!id || isProvisionalConversationId(id)) return false
    const mayDelete = canManage.value || isLaboratoryRoute(router.currentRoute.value)
    if (!mayDelete || isDeleting.value) return false
    confirmDelete({ id, title: conversation.value?.title ?? '' })
  }

  useGlobalHotkeys({
    'delete-conversation': deleteSelected,
    'previous-conversation': () => step(-1),
    'next-conversation': () => step(1),
    'toggle-language': () => isAuthenticated.value && void chooseLanguage(nextLocale()),
  })
}
