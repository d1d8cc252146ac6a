import { useIsMutating } from '@tanstack/vue-query'
import { computed, nextTick, type Ref, ref, watch } from 'vue'
import { chooseBrainForNewChat } from '@/composer/brain/newChatBrains'
import type ChatComposer from '@/composer/ChatComposer.vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { draftOfMessage } from '@/composer/drafts/draftContent'
import { useEarlySend } from '@/composer/drafts/useEarlySend'
import { useLiveDraft } from '@/composer/drafts/useLiveDraft'
import { readContent } from '@/composer/editor/readContent'
import { useService } from '@/foundation/runtime/services'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { brainAttachmentMutationFilter } from '@/server-state/brain/brainMutations'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { waitsForAnswer } from '@/server-state/sending/sendLifecycle'
import { useMessageActions } from '../actions/useMessageActions'
import { provideMessageActions } from '../message/messageActions'
import { provideUnsentActions } from '../message/unsentActions'
import { useChatSend } from '../sending/useChatSend'
import { useMessageEditing } from '../sending/useMessageEditing'
import { useMessageSendQueue } from '../sending/useMessageSendQueue'
import { useComposerAutofocus } from './useComposerAutofocus'
import type { ShownConversation } from './useShownConversation'

interface ChatWritingOptions {
  shown: ShownConversation
  composer: Readonly<Ref<InstanceType<typeof ChatComposer> | null>>
  /** A message was sent or queued. */
  onSubmitted: () => void
  /** Scrolls to a message that is edited with a shortcut. */
  revealMessage: (message: ChatMessage) => void
}

/** What the chat page's composer does: drafts, sending, queueing and editing. */
export function useChatWriting({ shown, composer, onSubmitted, revealMessage }: ChatWritingOptions) {
  const { selectedId, canonicalId, displayId, beginning, detail, history, messages } = shown
  const { currentModel } = useSelectedModel()
  const send = useChatSend({ ...shown, conversationId: canonicalId, conversation: detail })
  const status = computed(() => send.composerStatus(selectedId.value, detail.value?.status))
  const focusComposer = useComposerAutofocus(composer)

  const draft = useLiveDraft()
  const brainChanges = useIsMutating(
    () => brainAttachmentMutationFilter(canonicalId.value),
    useService('$queryClient'),
  )
  /** What follows a first question that wasn't sent begins a conversation of its own. */
  const hasNotBegun = computed(() => beginning.value?.status === 'FAILED')
  const queue = useMessageSendQueue({
    status,
    isReady: computed(() => (detail.value !== undefined || hasNotBegun.value) && !brainChanges.value),
    lastFailure: computed(() => {
      const last = send.operations.value.findLast(
        ({ conversationId }) => conversationId === selectedId.value || conversationId === canonicalId.value,
      )
      return last?.status === 'FAILED' && !waitsForAnswer(last) ? last.currentTrackingId : null
    }),
    obstacleOf: send.obstacleOf,
    submit: send.submit,
  })

  /** From the moment a question is sent. Comments have no answer. */
  const isAnswering = computed(() => {
    const questions = send.operations.value.filter(({ snapshot }) => snapshot.askFrom)
    return send.composerStatus(selectedId.value, detail.value?.status, questions) !== 'idle'
  })
  const actions = useMessageActions({ conversationId: canonicalId, messages, isAnswering })
  const { editingMessageId } = actions
  provideMessageActions({
    ...actions,
    beginEditMessage(id) {
      // Also leads back to a correction that has been left for a while.
      if (id === editingMessageId.value) focusComposer()
      else actions.beginEditMessage(id)
    },
  })
  const editing = useMessageEditing({ actions, messages, history, draft, composer })
  // Moves the focus, since the button unmounts with its message.
  watch(
    [actions.regeneratingMessageId, actions.deletingMessageId],
    () => {
      if (document.activeElement === document.body) focusComposer()
    },
    { flush: 'post' },
  )

  const early = useEarlySend<ComposerSubmission>({
    isLoadingFor: (submission) => send.obstacleOf(submission) === 'loading',
    written: () => displayId.value + readContent(draft.liveDraft.value).text,
    send: () => composer.value?.submit(),
  })

  /** The question just sent, which is scrolled to the top to make room for its answer. */
  const pinnedMessageId = ref<string | null>(null)
  let pinnedBefore: string | null = null
  // Without the old answer, everything above would come down. It is there again after a refusal.
  watch(
    actions.regeneratingMessageId,
    (id, before) => {
      const until = messages.value.findIndex((message) => message.id === (id ?? before)) + 1
      const question = messages.value.slice(0, until).findLast(({ role }) => role === 'USER')
      if (!question) return
      if (id) pinnedBefore = pinnedMessageId.value
      pinnedMessageId.value = id ? (question.localMessageId ?? question.id) : pinnedBefore
    },
    { flush: 'sync' },
  )
  watch(
    displayId,
    (_, previous) => {
      if (previous) pinnedMessageId.value = null
    },
    { flush: 'sync' },
  )

  function sendOrEnqueue(submission: ComposerSubmission, accept: () => void) {
    const isAsking = submission.asking || submission.mentions.length > 0
    // What follows a first question waits while that is on its way, a comment until it has arrived. Comments wait
    // for nothing else.
    const hasPlace = !selectedId.value || canonicalId.value !== null || (isAsking && hasNotBegun.value)
    const canGo = hasPlace && (!isAsking || (status.value === 'idle' && !queue.isWaiting.value))
    if (!canGo && send.obstacleOf(submission) !== 'loading') {
      const isQueued = queue.enqueue({ ...submission, modelId: currentModel.value.id })
      if (isQueued) accept()
      return isQueued
    }
    if (!send.submit(submission, accept)) return false
    const newest = messages.value.findLast(({ role }) => role === 'USER')
    if (isAsking) pinnedMessageId.value = newest?.localMessageId ?? newest?.id ?? null
    return true
  }

  function submit(submission: ComposerSubmission, accept: () => void) {
    const isCorrection = editingMessageId.value !== null
    if (draft.isPlaceGone.value) return
    // Also before it is queued or corrects a question, since the model that answers here is known from the history.
    if (early.hold(submission)) return
    const deliver = isCorrection ? editing.submit : sendOrEnqueue
    if (!deliver(submission, accept)) return
    onSubmitted()
  }

  function editPrevious() {
    if (editingMessageId.value) return
    const message = messages.value.find(({ id }) => id === actions.lastEditableMessageId())
    if (!message) return
    actions.beginEditMessage(message.id)
    revealMessage(message)
  }

  /** Puts a text that left the composer back into it. */
  async function editAgain(put: () => void) {
    actions.cancelEditMessage()
    await nextTick()
    put()
    composer.value?.focus('end')
  }

  provideUnsentActions({
    retry: send.retry,
    async edit(id) {
      const unsent = send.operations.value.find(({ localMessageId }) => localMessageId === id)
      if (!unsent) return
      const message = unsent.snapshot
      const begunId = message.conversationId ? undefined : unsent.conversationId
      if (begunId) {
        chooseBrainForNewChat(message.workspaceId, message.brainId)
        await shown.leaveConversation()
      }
      return editAgain(() => draft.put(draftOfMessage(message), begunId) && send.remove(id))
    },
    remove: send.remove,
  })

  return {
    status,
    isHeld: early.isHeld,
    queue,
    pinnedMessageId,
    draft,
    editedText: editing.text,
    isStopping: send.isStopping,
    submit,
    focusComposer,
    stop: send.stop,
    editPrevious,
    editQueued(id: string) {
      const queued = queue.find(id)
      return queued && editAgain(() => draft.take(queued))
    },
    cancelEdit: editing.cancel,
    replacedMessages: actions.replacedMessages,
    settleReplacement(isConfirmed: boolean) {
      actions.settleReplacement(isConfirmed)
      if (isConfirmed) onSubmitted()
    },
    onModelChosen() {
      queue.useModel(currentModel.value.id)
      focusComposer()
    },
  }
}
