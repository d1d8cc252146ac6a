import type { Conversation } from '@api/records'
import { computed, type MaybeRefOrGetter, type Ref, shallowRef, toValue } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useModelAccess } from '@/models/selection/useModelAccess'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useStopStreamMutation } from '@/server-state/message-mutations/messageMutations'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useSelectedFolder } from '../folders/useSelectedFolder'
import type { ShownConversation } from '../page/useShownConversation'
import { LOADING_CODES, type SubmittedMessage, validateSend } from './sendValidation'
import { useRefusalToast } from './useRefusalToast'

interface ChatSendOptions extends Pick<ShownConversation, 'beginning' | 'enterConversation'> {
  /** Null for a new conversation. */
  conversationId: Readonly<Ref<string | null>>
  /** The open conversation's record, once it is loaded. */
  conversation: MaybeRefOrGetter<Conversation | null | undefined>
  /** The query for the conversation's record or, once that is loaded, for its messages. */
  reading: Readonly<Ref<Pick<ShownConversation['history'], 'isPending' | 'isPaused'>>>
}

/** Sending and stopping in the chat page. */
export function useChatSend(options: ChatSendOptions) {
  const { conversationId, conversation, reading, beginning, enterConversation } = options
  const sending = useMessageSendOperations()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { currentFolderId } = useSelectedFolder()
  const { currentModel, isModelKnown, allModels } = useSelectedModel()
  const { data: workspaces } = useWorkspaceListQuery()
  const stopStream = useStopStreamMutation()
  const haptics = useHaptics()
  const { toast } = useHapticToast()
  const tellRefusal = useRefusalToast()

  const record = computed(() => {
    const loaded = toValue(conversation)
    return loaded && loaded.id === conversationId.value ? loaded : null
  })
  const workspaceId = computed(() =>
    conversationId.value ? record.value?.workspaceId : currentWorkspaceId.value,
  )
  const folderId = computed(() => {
    if (!record.value) return currentFolderId.value
    const { parentId, workspaceId: root } = record.value
    return parentId === root ? null : parentId
  })
  const { sendAccessFor, allowedModelIds } = useModelAccess(workspaceId)

  const conversationState = computed(() => {
    const { isPending, isPaused } = reading.value
    // A sent message is told from earlier ones by the newest that was known. Offline nothing more will come.
    if (isPending.value && !isPaused.value) return 'loading'
    return record.value ? 'loaded' : 'failed'
  })

  const validate = (submission: SubmittedMessage) =>
    validateSend({
      // What is asked below an unsent first question takes its Brain along, which the composer shows.
      submission: {
        ...submission,
        brainId: submission.brainId ?? beginning.value?.snapshot.brainId ?? null,
      },
      conversationId: conversationId.value,
      conversationState: conversationState.value,
      workspaceId: workspaceId.value,
      folderId: folderId.value,
      selectedModel: submission.modelId
        ? (allModels.value.find(({ id }) => id === submission.modelId) ?? null)
        : currentModel.value,
      isModelKnown: isModelKnown.value,
      availableModels: allModels.value,
      workspacesLoaded: workspaces.value !== undefined,
      workspaceModelIds: allowedModelIds.value,
      accessFor: sendAccessFor,
      titleFallback: translate('new-conversation'),
    })

  /** Returns true if the message is being sent. `accept` is called synchronously to clear the composer. */
  function submit(submission: SubmittedMessage, accept = () => {}): boolean {
    const validation = validate(submission)
    if (!validation.ok) {
      tellRefusal(validation.code, submission)
      return false
    }
    const operation = sending.send(validation.snapshot)
    accept()
    if (!conversationId.value) enterConversation(operation.conversationId)
    return true
  }

  const stoppingId = shallowRef<string | null>(null)
  const isStopping = computed(
    () => stoppingId.value !== null && stoppingId.value === toValue(conversation)?.id,
  )

  async function stop() {
    // Of a new conversation the record is known before its id is selected.
    const { id, status } = toValue(conversation) ?? {}
    if (!id || status !== 'STREAMING' || isStopping.value) return
    stoppingId.value = id
    haptics.stop()
    try {
      await stopStream.mutateAsync(id)
    } catch (error) {
      // Not if another conversation has been opened.
      if (isStopping.value) toast.error(errorText(error))
    } finally {
      if (stoppingId.value === id) stoppingId.value = null
    }
  }

  return {
    ...sending,
    submit,
    /** Why the message can't be sent now. */
    obstacleOf(submission: SubmittedMessage) {
      const validation = validate(submission)
      if (validation.ok) return null
      // A comment waits for the conversation's first question.
      if (validation.code === 'conversation-required') return 'early'
      return LOADING_CODES.includes(validation.code) ? 'loading' : 'refused'
    },
    stop,
    isStopping,
  }
}
