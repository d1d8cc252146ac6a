import { computed, ref, shallowRef, watch } from 'vue'
import { useReasoningEffort } from '@/composer/reasoning/useReasoningEffort'
import { attachmentsFromParts } from '@/content/attachments/partAttachments'
import { translate } from '@/foundation/i18n/i18n'
import { useModelAccess } from '@/models/selection/useModelAccess'
import { type SelectableModel, useSelectedModel } from '@/models/selection/useSelectedModel'
import { useRegenerateMessageMutation } from '@/server-state/message-mutations/messageMutations'
import { useAuthState } from '@/session/state/useAuthState'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { MessageActions } from '../message/messageActions'
import { checkModel, checkText, LOADING_CODES, resolveSendModel } from '../sending/sendValidation'
import { useRefusalToast } from '../sending/useRefusalToast'
import { editTargetOf, laterMessages, type RegenerateTarget, regenerateTargetOf } from './turnTargets'
import type { ActionContext } from './useActionContext'

/** Edits a question or regenerates an answer. Both replace the turn, and delete what came after it. */
export function useTurnActions(context: ActionContext) {
  const { conversationId, messages, isAnswering, workspaceId, running, run, tellFailure } = context
  const { toast } = useHapticToast()
  const tellRefusal = useRefusalToast()
  const { uid } = useAuthState()
  const { currentModel, allModels } = useSelectedModel()
  const { effortFor } = useReasoningEffort()
  const replaceTurn = useRegenerateMessageMutation()

  const { sendAccessFor, allowedModelIds } = useModelAccess(workspaceId)
  const turns = () => ({ messages: messages.value, uid: uid.value })
  /** Checked first, so that rows don't depend on the messages while an answer streams. */
  const isResting = () => workspaceId.value !== null && !isAnswering.value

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
  const replacedMessages = computed(() => {
    const later = replacement.value ? laterMessages(replacement.value.userMessageId, messages.value) : []
    const others = later.filter((message) => message.role === 'USER' && message.userId !== uid.value)
    return { count: later.length, byOthers: others.length }
  })
  /** Else the question would open again with the next message. */
  watch(replacedMessages, ({ count }) => {
    if (!count) replacement.value = null
  })

  function askTurn(messageId: string, turn: Turn, onFailure?: () => void) {
    const { userMessageId } = turn
    if (!laterMessages(userMessageId, messages.value).length) return sendTurn(messageId, turn, onFailure)
    replacement.value = { userMessageId, proceed: () => sendTurn(messageId, turn, onFailure) }
    return false
  }

  function sendTurn(messageId: string, { model, attachments, ...turn }: Turn, onFailure?: () => void) {
    const [from, workspace] = [conversationId.value, workspaceId.value]
    if (!from || !workspace) return false
    if (editingMessageId.value === turn.userMessageId) endEditing()
    const ids = model?.attachmentConstraints ? [...new Set(attachments)] : []
    const reasoning = model && effortFor(model)
    return run(
      'turn',
      messageId,
      async () => {
        const { userMessage } = await replaceTurn.mutateAsync({
          ...turn,
          conversationId: from,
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
          conversationId.value === from &&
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

  return {
    regeneratingMessageId: running.turn,
    editingMessageId,
    editTarget,
    lastEditableMessageId: () => messages.value.findLast(({ id }) => editTarget(id))?.id ?? null,
    beginEditMessage(messageId) {
      if (editTarget(messageId)) editingMessageId.value = messageId
    },
    cancelEditMessage: endEditing,
    submitEditMessage(messageId, { text: content, attachments, attachmentIds, mentions }, onFailure) {
      if (refuseWhileBusy()) return false
      const target = editTarget(messageId)
      if (!target) return false
      const model = resolveSendModel({
        mentions,
        selectedModel: currentModel.value,
        availableModels: allModels.value,
      })
      const rules = { workspaceModelIds: allowedModelIds.value, accessFor: sendAccessFor }
      const code = checkText(content) ?? checkModel(model, attachments, rules)
      // While the model's access isn't known yet, the service decides.
      if (code && !LOADING_CODES.includes(code)) {
        tellRefusal(code, { mentions, attachments })
        return false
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
    replacedMessages,
    settleReplacement(isConfirmed) {
      const proceed = replacement.value?.proceed
      replacement.value = null
      if (isConfirmed && !refuseWhileBusy()) proceed?.()
    },
  } satisfies Partial<MessageActions>
}
