import { attachmentDownloadName } from '@/content/attachments/attachmentDownloadName'
import { attachmentsFromParts, isAttachmentExpired } from '@/content/attachments/partAttachments'
import { buildExportFileName } from '@/foundation/files/fileNames'
import { ATTACHMENT_SAVE_OPTIONS, EXPORT_SAVE_OPTIONS } from '@/foundation/files/fileSave'
import { translate } from '@/foundation/i18n/i18n'
import { useMessageExportMutation } from '@/server-state/message-mutations/messageMutations'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { useFileSave } from '@/ui/files/useFileSave'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { MessageActions } from '../message/messageActions'
import type { ActionContext } from './useActionContext'

/** Saves an answer as a file, or the files that a message came with. */
export function useFileActions({ conversationId, messages, conversation, running, run }: ActionContext) {
  const { toast } = useHapticToast()
  const { saveFile } = useFileSave()
  const exporting = useMessageExportMutation()

  async function saveAttachments(message: ChatMessage) {
    const attachments = attachmentsFromParts(message.contentParts)
    for (const attachment of attachments.filter((item) => !isAttachmentExpired(item, message.createdAt))) {
      // The cached copy of a picture on another host may lack the headers that allow reading it.
      const answer = await fetch(attachment.url, { cache: 'no-store' })
      if (!answer.ok) throw new Error(`${answer.status} ${attachment.url}`)
      const file = await answer.blob()
      const name = attachmentDownloadName(attachment, file)
      const { status } = await saveFile(file, name, ATTACHMENT_SAVE_OPTIONS)
      if (status === 'cancelled') return
    }
  }

  return {
    exportingMessageId: running.export,
    exportMessage(messageId, format) {
      const id = conversationId.value
      const title = conversation.value?.title
      if (!id) return
      run('export', messageId, async () => {
        const file = await exporting.mutateAsync({ conversationId: id, messageId, format })
        await saveFile(file, buildExportFileName(title, format, 'message', messageId), EXPORT_SAVE_OPTIONS)
      })
    },
    downloadingMessageId: running.download,
    downloadAttachments(messageId) {
      const message = messages.value.find(({ id }) => id === messageId)
      if (!message) return
      const tell = () => toast.error(translate('error-downloading-file-please-try-again'))
      run('download', messageId, () => saveAttachments(message), tell)
    },
  } satisfies Partial<MessageActions>
}
