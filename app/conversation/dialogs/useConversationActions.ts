import type { ExportFormat } from '@api/operations/conversations'
import type { Conversation } from '@api/records'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { unsentWarning } from '@/composer/drafts/unsentWarning'
import { buildExportFileName } from '@/foundation/files/fileNames'
import { EXPORT_SAVE_OPTIONS } from '@/foundation/files/fileSave'
import { translate } from '@/foundation/i18n/i18n'
import { isLaboratoryRoute, newConversationRoute } from '@/foundation/navigation/conversationRoutes'
import {
  useDeleteConversationMutation,
  useExportConversationMutation,
  useMoveConversationToFolderMutation,
  usePinConversationMutation,
  useRemoveConversationFromFolderMutation,
  useUpdateConversationMutation,
} from '@/server-state/conversations/conversationMutations'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { errorText } from '@/ui/errors/errorText'
import { useFileSave } from '@/ui/files/useFileSave'
import { announce } from '@/ui/status/announce'
import { retryAction } from '@/ui/toast/retryAction'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useDeleteConfirmDialog } from './dialogRequests'

interface Subject {
  id: string
  title: string
}

/** Actions on a conversation, with toasts that also show after the calling component has unmounted. */
export function useConversationActions() {
  const router = useRouter()
  const { toast } = useHapticToast()
  const { saveFile } = useFileSave()
  const { selectedConversationId } = useSelectedConversation()
  const deleteConfirm = useDeleteConfirmDialog()

  const update = useUpdateConversationMutation()
  const pin = usePinConversationMutation()
  const remove = useDeleteConversationMutation()
  const moveIn = useMoveConversationToFolderMutation()
  const moveOut = useRemoveConversationFromFolderMutation()
  const exporting = useExportConversationMutation()
  const isMoving = computed(() => moveIn.isPending.value || moveOut.isPending.value)

  /** `tell` confirms it. What shows by itself is only announced. */
  async function run(action: Promise<unknown>, tell?: () => unknown, retry?: ReturnType<typeof retryAction>) {
    try {
      await action
      tell?.()
      return true
    } catch (error) {
      toast.error(errorText(error), retry)
      return false
    }
  }

  const tellMove = () => toast.success(translate('conversation-moved-successfully'))

  return {
    isPinning: pin.isPending,
    isDeleting: remove.isPending,
    isExporting: exporting.isPending,
    isMovingIn: moveIn.isPending,
    isMovingOut: moveOut.isPending,
    isMoving,
    rename({ id, title }: Subject, next: string) {
      const name = next.trim()
      const save = () =>
        run(
          update.mutateAsync({ conversationId: id, data: { title: name } }),
          () => announce(translate('conversation-renamed')),
          retryAction(id, save),
        )
      if (name && name !== title) void save()
    },
    togglePin: ({ id, isPinned }: Pick<Conversation, 'id' | 'isPinned'>) =>
      run(pin.mutateAsync({ conversationId: id, isPinned: !isPinned }), () =>
        announce(translate(isPinned ? 'conversation-unpinned' : 'conversation-pinned')),
      ),
    async moveToFolder(id: string, folderId: string) {
      if (isMoving.value) return false
      return run(moveIn.mutateAsync({ conversationId: id, folderId }), tellMove)
    },
    async moveOutOfFolder(id: string) {
      if (isMoving.value) return false
      return run(moveOut.mutateAsync(id), tellMove)
    },
    async exportAs({ id, title }: Subject, format: ExportFormat) {
      if (exporting.isPending.value) return false
      return run(
        exporting
          .mutateAsync({ conversationId: id, format })
          .then((file) =>
            saveFile(file, buildExportFileName(title, format, 'conversation'), EXPORT_SAVE_OPTIONS),
          ),
      )
    },
    /** Opens a confirmation. Deleting the open conversation opens a new chat. */
    confirmDelete({ id, title }: Subject) {
      if (remove.isPending.value) return
      const description = isLaboratoryRoute(router.currentRoute.value)
        ? translate('the-conversation-will-be-permanently-deleted-and-cannot-be-recovered')
        : translate('the-conversation-will-be-deleted-for-everyone-and-cannot-be-recovered')
      deleteConfirm.open({
        title: translate('delete-this-conversation'),
        description: `${description} ${unsentWarning(({ conversationId }) => conversationId === id)}`,
        quote: title,
        onConfirm() {
          void run(remove.mutateAsync(id), () => announce(translate('conversation-deleted')))
          if (selectedConversationId.value === id)
            void router.replace(newConversationRoute(router.currentRoute.value))
        },
      })
    },
  }
}
