import { computed, type Ref, watch } from 'vue'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import type { ComposerStatus } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { isResting, type QueuedSubmission, useQueueStore } from './queueStore'

interface SendQueueOptions {
  status: Readonly<Ref<ComposerStatus>>
  /** Whether the conversation can take a message now. */
  isReady: Readonly<Ref<boolean>>
  /** Set while the message sent last has failed. */
  lastFailure: Readonly<Ref<string | null>>
  /** Why the message can't be sent now. */
  obstacleOf: (submission: QueuedSubmission) => 'loading' | 'refused' | null
  submit: (submission: QueuedSubmission) => boolean
}

/** Queues messages while an answer is streaming and sends them one by one. */
export function useMessageSendQueue(options: SendQueueOptions) {
  const { status, isReady, lastFailure, obstacleOf, submit } = options
  const store = useQueueStore()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const queue = computed(() =>
    store.queue.value.filter(({ conversationId }) =>
      isSameConversation(selectedConversationId.value, conversationId),
    ),
  )
  const next = computed(() => queue.value.find((item) => !isResting(item)))
  const isFree = computed(() => status.value === 'idle' && isReady.value)
  const obstacle = computed(() => (isFree.value && next.value ? obstacleOf(next.value.submission) : null))

  watch(
    [isFree, next, obstacle, lastFailure],
    ([, item, , failure], [, , , previousFailure]) => {
      // The others may build on the message that has failed.
      if (failure && failure !== previousFailure) {
        for (const each of queue.value) if (!isResting(each)) store.change(each, { sender: null })
      } else if (isFree.value && item && !obstacle.value) {
        if (store.isTaken(item.id) || submit(item.submission)) store.remove(item.id)
      }
    },
    { immediate: true },
  )

  return {
    items: computed(() =>
      queue.value.map((item) => ({
        id: item.id,
        text: item.submission.text,
        attachmentCount: item.submission.attachments.length,
        isResting: isResting(item),
      })),
    ),
    /** Whether a new message has to wait for one in the queue. */
    isWaiting: computed(() => next.value !== undefined),
    /** True if the next message can't be sent as it is, which blocks the others. */
    isBlocked: computed(() => obstacle.value === 'refused'),
    enqueue(submission: QueuedSubmission) {
      const [workspaceId, conversationId] = [currentWorkspaceId.value, selectedConversationId.value]
      if (!workspaceId || !conversationId) return false
      store.add({ workspaceId, conversationId, submission })
      return true
    },
    remove: store.remove,
    clear() {
      for (const { id } of queue.value) store.remove(id)
    },
    sendNow(id: string) {
      const item = queue.value.find((each) => each.id === id)
      if (item) store.release(item)
    },
    find: (id: string) => queue.value.find((item) => item.id === id && !store.isTaken(id))?.submission,
    /** The person has picked a model, which replaces one that may not answer. */
    useModel(modelId: string) {
      if (obstacle.value !== 'refused' || !next.value) return
      store.change(next.value, { submission: { ...next.value.submission, modelId } })
    },
    adoptConversationQueue(provisionalId: string, conversationId: string) {
      for (const item of store.queue.value)
        if (item.conversationId === provisionalId) store.change(item, { conversationId })
    },
  }
}

/** The first queued message of each conversation, for the sidebar. */
export function useQueuedTexts() {
  const { queue } = useQueueStore()
  return (conversationId: string) =>
    queue.value.find((item) => item.conversationId === conversationId)?.submission.text
}
