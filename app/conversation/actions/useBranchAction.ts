import { useRouter } from 'vue-router'
import { translate } from '@/foundation/i18n/i18n'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { useBranchConversationMutation } from '@/server-state/conversations/conversationMutations'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useLateOpening } from '@/ui/toast/useLateOpening'
import type { MessageActions } from '../message/messageActions'
import type { ActionContext } from './useActionContext'

/** Continues from an answer in a new conversation. */
export function useBranchAction({ conversationId, workspaceId, running, run }: ActionContext) {
  const router = useRouter()
  const openLate = useLateOpening()
  const { toast } = useHapticToast()
  const branch = useBranchConversationMutation()

  return {
    branchingMessageId: running.branch,
    branchMessage(assistantMessageId) {
      const [from, workspace] = [conversationId.value, workspaceId.value]
      if (!from || !workspace) return
      run('branch', assistantMessageId, async () => {
        const request = { workspaceId: workspace, conversationId: from, assistantMessageId }
        const { id } = await branch.mutateAsync(request)
        const open = () => router.push({ name: 'chat-id', params: { id } })
        const isAwaited = conversationId.value === from && !isEditableTarget(document.activeElement)
        // The copy looks just like the conversation that it continues.
        if (openLate(open, translate('branch-is-ready'), isAwaited)) toast.success(translate('branch-opened'))
      })
    },
  } satisfies Partial<MessageActions>
}
