import { useIsMutating } from '@tanstack/vue-query'
import { computed, nextTick, type Ref, ref, watch } from 'vue'
import type ChatComposer from '@/composer/ChatComposer.vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { readContent } from '@/composer/editor/readContent'
import { useService } from '@/foundation/runtime/services'
import { brainAttachmentMutationFilter } from '@/server-state/brain/brainMutations'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { flattenMessagePages } from '@/server-state/messages/historyPages'
import { provideMessageActions } from '../actions/messageActions'
import { useMessageActions } from '../actions/useMessageActions'
import { useArrivedMessages, useBegunChats } from '../drafts/useArrivedMessages'
import { useLiveDraft } from '../drafts/useLiveDraft'
import { useAdoptedConversations } from '../page/useAdoptedConversations'
import { useComposerAutofocus } from '../page/useComposerAutofocus'
import type { ShownConversation } from '../page/useShownConversation'
import { useChatSend } from './useChatSend'
import { useEarlySend } from './useEarlySend'
import { useMessageEditing } from './useMessageEditing'
import { useMessageSendQueue } from './useMessageSendQueue'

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
  const { routeId, selectedId, canonicalId, displayId, detail, history, messages } = shown
  const send = useChatSend({ conversation: detail })
  const status = computed(() => send.composerStatus(selectedId.value, detail.value?.status))
  const returnToComposer = useComposerAutofocus(composer)

  const draft = useLiveDraft()
  const { liveDraft, liveFiles, ready: areDraftsReady, adoptConversationDraft } = draft
  const storedMessages = computed(() => flattenMessagePages(history.data.value))
  const hasBegun = useBegunChats(draft.unsent, selectedId)
  useArrivedMessages({ ...draft, history: storedMessages, hasBegun })
  const brainChanges = useIsMutating(
    () => brainAttachmentMutationFilter(canonicalId.value),
    useService('$queryClient'),
  )
  const queue = useMessageSendQueue({
    status,
    isReady: computed(() => detail.value !== undefined && !brainChanges.value),
    conditions: send.conditions,
    submit: send.submit,
  })
  useAdoptedConversations({
    routeId,
    isReady: areDraftsReady,
    adopt: ({ provisionalConversationId: from, canonicalConversationId: to, workspaceId }) =>
      adoptConversationDraft(from, to, workspaceId) && queue.adoptConversationQueue(from, to, workspaceId),
  })

  const actions = useMessageActions({ conversationId: canonicalId, messages })
  provideMessageActions(actions)
  const { editingMessageId, cancelEditMessage } = actions
  const editing = useMessageEditing({ actions, messages, liveDraft, composer })
  // Moves the focus, since the button unmounts with its message.
  watch(
    [actions.regeneratingMessageId, actions.deletingMessageId],
    () => {
      if (document.activeElement === document.body) returnToComposer()
    },
    { flush: 'post' },
  )

  const early = useEarlySend({
    isLoadingFor: send.isLoadingFor,
    text: () => readContent(liveDraft.value).text,
    send: () => composer.value?.submit(),
  })

  /** The question just sent, which is scrolled to the top to make room for its answer. */
  const pinnedMessageId = ref<string | null>(null)
  watch(
    displayId,
    (_, previous) => {
      if (previous) pinnedMessageId.value = null
    },
    { flush: 'sync' },
  )

  function sendOrEnqueue(submission: ComposerSubmission, accept: () => void) {
    const isAsking = submission.asking || submission.mentions.length > 0
    // Comments don't wait for a running answer, but need an existing conversation.
    const canGo = isAsking
      ? status.value === 'idle' && !queue.items.value.length
      : status.value === 'idle' || toCanonicalConversationId(selectedId.value)
    if (!canGo) {
      const isQueued = queue.enqueue(submission)
      if (isQueued) accept()
      return isQueued
    }
    if (early.hold(submission) || !send.submit(submission, accept)) return false
    const newest = messages.value.findLast(({ role }) => role === 'USER')
    if (isAsking) pinnedMessageId.value = newest?.localMessageId ?? newest?.id ?? null
    return true
  }

  function submit(submission: ComposerSubmission, accept: () => void) {
    const deliver = editingMessageId.value ? editing.submit : sendOrEnqueue
    if (deliver(submission, accept)) onSubmitted()
  }

  function editPrevious() {
    if (editingMessageId.value) return
    const message = messages.value.find(({ id }) => id === actions.lastEditableMessageId())
    if (!message) return
    actions.beginEditMessage(message.id)
    revealMessage(message)
  }

  async function editQueued(id: string) {
    const queued = queue.takeForEdit(id)
    if (!queued) return
    cancelEditMessage()
    await nextTick()
    void composer.value?.takeBack(queued)
  }

  return {
    status,
    isHeld: early.isHeld,
    queue,
    pinnedMessageId,
    written: editing.document,
    files: liveFiles,
    draftId: draft.draftId,
    isAsking: draft.isAsking,
    editedText: editing.text,
    isStopping: send.isStopping,
    submit,
    stop: send.stop,
    retry: send.retry,
    editPrevious,
    editQueued,
    cancelEdit: cancelEditMessage,
    replacedLaterMessages: actions.replacedLaterMessages,
    settleReplacement: actions.settleReplacement,
    returnToComposer,
  }
}
