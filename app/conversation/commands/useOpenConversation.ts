import { computed } from 'vue'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useFoldersQuery } from '@/server-state/folders/folderQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspacePermissions } from '@/server-state/workspaces/useWorkspacePermissions'
import { useWorkspaceQuery } from '@/server-state/workspaces/workspaceQueries'
import type { ConversationRequest } from '../dialogs/dialogRequests'
import { useConversationActions } from '../dialogs/useConversationActions'
import { conversationReasons } from './conversationReasons'

/** Module state, since the menu unmounts when a command runs. */
let isPinning = false

/** Actions on the open conversation. They do nothing without one. */
export function useOpenConversation() {
  const { selectedConversationId } = useSelectedConversation()
  const { data: conversation } = useConversationQuery(selectedConversationId)
  const { data: workspace } = useWorkspaceQuery(() => conversation.value?.workspaceId)
  const { isOwner, canManage } = useWorkspacePermissions(workspace)
  const { data: folders } = useFoldersQuery(useCurrentWorkspace().currentWorkspaceId)
  const actions = useConversationActions()

  return {
    reasons: computed(() =>
      conversationReasons({
        conversation: conversation.value,
        isOwner: isOwner.value,
        canManage: canManage.value,
        hasFolders: folders.value?.length !== 0,
      }),
    ),
    openDialog({ open }: { open: (request: ConversationRequest) => void }) {
      if (conversation.value) open({ conversationId: conversation.value.id, title: conversation.value.title })
    },
    async togglePin() {
      if (!conversation.value || isPinning) return
      isPinning = true
      await actions.togglePin(conversation.value)
      isPinning = false
    },
    confirmDelete() {
      if (conversation.value) actions.confirmDelete(conversation.value)
    },
  }
}
