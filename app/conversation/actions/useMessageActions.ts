import { isClientError } from '@api/ClientError'
import { computed, nextTick, type Ref, ref, shallowRef, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useReasoningEffort } from '@/composer/reasoning/useReasoningEffort'
import { attachmentsFromParts, isAttachmentExpired } from '@/content/attachments/partAttachments'
import { buildExportFileName } from '@/foundation/files/fileNames'
import { EXPORT_SAVE_OPTIONS } from '@/foundation/files/fileSave'
import { translate } from '@/foundation/i18n/i18n'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { useModelAccess } from '@/models/selection/useModelAccess'
import { type SelectableModel, useSelectedModel } from '@/models/selection/useSelectedModel'
import { useBranchConversationMutation } from '@/server-state/conversations/conversationMutations'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import {
  useDeleteMessageMutation,
  useMessageExportMutation,
  useRegenerateMessageMutation,
} from '@/server-state/messages/messageMutations'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { useAuthState } from '@/session/state/useAuthState'
import { errorText } from '@/ui/errors/errorText'
import { useFileSave } from '@/ui/files/useFileSave'
import { announce } from '@/ui/status/announce'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useLateOpening } from '@/ui/toast/useLateOpening'
import {
  checkModelSendAccess,
  MESSAGE_CHARACTER_LIMIT,
  resolveSendModel,
  SEND_VALIDATION_MESSAGE_KEYS,
} from '../sending/sendValidation'
import { attachmentDownloadName } from './attachmentDownloadName'
import type { MessageActions } from './messageActions'
import {
  countLaterMessages,
  editTargetOf,
  isOwnComment,
  type RegenerateTarget,
  regenerateTargetOf,
} from './turnTargets'
import { useRunningActions } from './useRunningActions'

const ATTACHMENT_DOWNLOAD_SAVE_OPTIONS = { nativeFolder: 'Zorvan/downloads' }

interface MessageActionsOptions {
  conversationId: Readonly<Ref<string | null>>
  /** Oldest first. */
  messages: Readonly<Ref<readonly ChatMessage[]>>
}

/** Edit, regenerate, delete, branch and export for the messages of the open conversation. */
export function useMessageActions({ conversationId, messages }: MessageActionsOptions): MessageActions {
  const router = useRouter()
  const { toast } = useHapticToast()
  const openLate = useLateOpening()
  const { saveFile } = useFileSave()
  const { uid } = useAuthState()
  const { data: conversation } = useConversationQuery(conversationId)
  const { data: workspaces } = useWorkspaceListQuery()
  const { currentModel, allModels } = useSelectedModel()
  const { effortFor } = useReasoningEffort()

  const replaceTurn = useRegenerateMessageMutation()
  const branch = useBranchConversationMutation()
  const exporting = useMessageExportMutation()
  const deletion = useDeleteMessageMutation()

  const record = computed(() =>
    conversation.value?.id === conversationId.value ? conversation.value : undefined,
  )
  const workspaceId = computed(() => record.value?.workspaceId ?? null)
  const allowedModelIds = computed(
    () => workspaces.value?.find(({ id }) => id === workspaceId.value)?.whiteList ?? null,
  )
  const { sendAccessFor } = useModelAccess(workspaceId)
  const turns = () => ({ messages: messages.value, uid: uid.value })
  /** Checked first, so that rows don't depend on the messages while an answer streams. */
  const isResting = () =>
    workspaceId.value !== null && record.value?.status !== 'BUSY' && record.value?.status !== 'STREAMING'

  const editingMessageId = ref<string | null>(null)
  watch(
    conversationId,
    () => {
      endEditing()
      replacement.value = null
    },
    { flush: 'sync' },
  )
  function endEditing() {
    editingMessageId.value = null
  }

  function tellFailure(error: unknown) {
    const isTooLarge = isClientError(error) && error.status === 413
    toast.error(isTooLarge ? translate('export-too-large') : errorText(error))
  }

  const { running, run } = useRunningActions(conversationId, tellFailure)

  /** Another member may have asked something in the meantime. */
  function refuseWhileBusy() {
    const isBusy = !isResting() || running.turn.value !== null
    if (isBusy) toast.error(translate('api.CONVERSATION_IS_BUSY'))
    return isBusy
  }

  interface Turn {
    userMessageId: string
    content: string
    askFrom: string
    attachments: readonly string[]
    model: SelectableModel | null
  }

  /** A turn that needs a confirmation, because later messages would be deleted. */
  const replacement = shallowRef<{ userMessageId: string; proceed: () => void } | null>(null)
  const replacedLaterMessages = computed(() =>
    replacement.value ? countLaterMessages(replacement.value.userMessageId, messages.value) : 0,
  )

  function askTurn(messageId: string, turn: Turn, onFailure?: () => void) {
    const { userMessageId } = turn
    if (!countLaterMessages(userMessageId, messages.value)) return sendTurn(messageId, turn, onFailure)
    replacement.value = { userMessageId, proceed: () => sendTurn(messageId, turn, onFailure) }
    return false
  }

  function sendTurn(messageId: string, { model, attachments, ...turn }: Turn, onFailure?: () => void) {
    const [conversation, workspace] = [conversationId.value, workspaceId.value]
    if (!conversation || !workspace) return false
    // The composer is still to be cleared.
    if (editingMessageId.value === turn.userMessageId) void nextTick(endEditing)
    const ids = model?.attachmentConstraints ? [...new Set(attachments)] : []
    const reasoning = model && effortFor(model)
    return run(
      'turn',
      messageId,
      async () => {
        const { userMessage } = await replaceTurn.mutateAsync({
          ...turn,
          conversationId: conversation,
          workspaceId: workspace,
          trackingId: crypto.randomUUID(),
          ...(ids.length && { attachments: ids }),
          ...(reasoning && { reasoning }),
        })
        const kept = attachmentsFromParts(userMessage.contentParts)
        if (kept.length < ids.length) toast.info(translate('deleted-files-left-out'))
      },
      (error) => {
        tellFailure(error)
        // If only the response was lost, events have already replaced the turn. The list is also empty after
        // the session has ended.
        const isReplaced =
          uid.value !== '' &&
          conversationId.value === conversation &&
          !messages.value.some(({ id }) => id === turn.userMessageId)
        if (!isReplaced) onFailure?.()
      },
    )
  }

  const editTarget = (messageId: string) => (isResting() ? editTargetOf(messageId, turns()) : null)

  function regenerateTarget(answerId: string): ReturnType<MessageActions['regenerateTarget']> {
    const target: RegenerateTarget | null = isResting() ? regenerateTargetOf(answerId, turns()) : null
    return target && { ...target, allowedModelIds: allowedModelIds.value ?? [] }
  }

  const canDeleteComment = (messageId: string) => !running.turn.value && isOwnComment(messageId, turns())

  async function saveAttachments(message: ChatMessage) {
    const attachments = attachmentsFromParts(message.contentParts)
    for (const attachment of attachments.filter((item) => !isAttachmentExpired(item, message.createdAt))) {
      const answer = await fetch(attachment.url)
      if (!answer.ok) throw new Error(`${answer.status} ${attachment.url}`)
      const file = await answer.blob()
      const name = attachmentDownloadName(attachment, file)
      const { status } = await saveFile(file, name, ATTACHMENT_DOWNLOAD_SAVE_OPTIONS)
      if (status === 'cancelled') return
    }
  }

  return {
    conversationId,
    workspaceId,
    exportingMessageId: running.export,
    downloadingMessageId: running.download,
    branchingMessageId: running.branch,
    regeneratingMessageId: running.turn,
    deletingMessageId: running.deletion,

    editingMessageId,
    editTarget,
    lastEditableMessageId: () => messages.value.findLast(({ id }) => editTarget(id))?.id ?? null,
    beginEditMessage(messageId) {
      if (editTarget(messageId)) editingMessageId.value = messageId
    },
    cancelEditMessage: endEditing,
    submitEditMessage(messageId, { content, attachmentIds, mentions }, onFailure) {
      if (refuseWhileBusy()) return false
      const target = editTarget(messageId)
      if (!target || !content.trim() || content.length > MESSAGE_CHARACTER_LIMIT) return false
      const model = resolveSendModel({
        mentions,
        selectedModel: currentModel.value,
        availableModels: allModels.value,
      })
      if (mentions.length) {
        const rules = { workspaceModelIds: allowedModelIds.value, accessFor: sendAccessFor }
        const code = model ? checkModelSendAccess(model, rules) : 'model-unavailable'
        if (code) {
          toast.error(translate(SEND_VALIDATION_MESSAGE_KEYS[code]))
          return false
        }
      }
      const askFrom = model?.name ?? target.askFrom
      const turn = { userMessageId: messageId, content, askFrom, attachments: attachmentIds, model }
      return askTurn(messageId, turn, onFailure)
    },

    regenerateTarget,
    regenerateMessage(answerId, model) {
      if (refuseWhileBusy()) return
      const target = regenerateTarget(answerId)
      if (!target) return
      const { userMessageId, content, attachmentIds } = target
      askTurn(answerId, { userMessageId, content, askFrom: model.name, attachments: attachmentIds, model })
    },
    replacedLaterMessages,
    settleReplacement(isConfirmed) {
      const proceed = replacement.value?.proceed
      replacement.value = null
      if (isConfirmed && !refuseWhileBusy()) proceed?.()
    },

    branchMessage(assistantMessageId) {
      const [from, workspace] = [conversationId.value, workspaceId.value]
      if (!from || !workspace) return
      run('branch', assistantMessageId, async () => {
        const request = { workspaceId: workspace, conversationId: from, assistantMessageId }
        const { id } = await branch.mutateAsync(request)
        const open = () => router.push({ name: 'chat-id', params: { id } })
        const isAwaited = conversationId.value === from && !isEditableTarget(document.activeElement)
        if (openLate(open, translate('branch-is-ready'), isAwaited)) announce(translate('branch-opened'))
      })
    },
    exportMessage(messageId, format) {
      const id = conversationId.value
      const title = record.value?.title
      if (!id) return
      run('export', messageId, async () => {
        const file = await exporting.mutateAsync({ conversationId: id, messageId, format })
        await saveFile(file, buildExportFileName(title, format, 'message', messageId), EXPORT_SAVE_OPTIONS)
      })
    },
    downloadAttachments(messageId) {
      const message = messages.value.find(({ id }) => id === messageId)
      if (!message) return
      const tell = () => toast.error(translate('error-downloading-file-please-try-again'))
      run('download', messageId, () => saveAttachments(message), tell)
    },

    canDeleteComment,
    deleteComment(messageId, from = conversationId.value) {
      // Messages of other conversations can't be checked here. The row has done that before.
      if (!from || (from === conversationId.value && !canDeleteComment(messageId))) return false
      return run('deletion', messageId, () => deletion.mutateAsync({ conversationId: from, messageId }))
    },
  }
}
