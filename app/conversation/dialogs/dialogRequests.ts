import { computed, ref, shallowRef, watch } from 'vue'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { onUserDeparture } from '@/session/state/userDeparture'

export interface ConversationRequest {
  conversationId: string
  title: string
}

export interface DeleteConfirmRequest {
  title: string
  description: string
  /** Usually the title of what will be deleted. */
  quote?: string
  onConfirm: () => void
}

/** Creates the shared state of a dialog. Set a request to open it; closing clears it. */
function createDialogRequest<Request>() {
  const request = shallowRef<Request | null>(null)
  const close = () => {
    request.value = null
  }
  const holder = {
    request,
    isOpen: computed({ get: () => request.value !== null, set: close }),
    open(next: Request) {
      request.value = next
    },
    close,
  }
  onUserDeparture(close)
  return () => holder
}

export const useDeleteConfirmDialog = createDialogRequest<DeleteConfirmRequest>()
export const useConversationShareDialog = createDialogRequest<ConversationRequest>()
export const useConversationRenameDialog = createDialogRequest<ConversationRequest>()
export const useConversationExportDialog = createDialogRequest<ConversationRequest>()
export const useConversationMoveDialog = createDialogRequest<ConversationRequest>()
export const useWorkspaceInviteDialog = createDialogRequest<{ workspaceId: string }>()

const CONVERSATION_DIALOGS = [
  useDeleteConfirmDialog,
  useConversationShareDialog,
  useConversationRenameDialog,
  useConversationExportDialog,
  useConversationMoveDialog,
]
watch(useSelectedConversation().selectedConversationId, (next, previous) => {
  if (!isSameConversation(previous, next)) for (const useDialog of CONVERSATION_DIALOGS) useDialog().close()
})

/** The same for a dialog without a request. */
function createDialogFlag() {
  const isOpen = ref(false)
  const flag = {
    isOpen,
    open() {
      isOpen.value = true
    },
    close() {
      isOpen.value = false
    },
  }
  onUserDeparture(flag.close)
  return () => flag
}

export const useWorkspaceCreateDialog = createDialogFlag()
