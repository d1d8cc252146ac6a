import { computed, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { singleton } from '@/foundation/runtime/singleton'
import {
  onConversationForgotten,
  registerUnsentSource,
  returnUnsentMessages,
} from '@/server-state/cache/userScopedState'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import type { ComposerStatus } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useAuthState } from '@/session/state/useAuthState'
import { isAdoptedPair } from '../drafts/useLiveDraft'
import {
  type MessageQueues,
  type QueuedMessage,
  type QueuedSubmission,
  withAdoptedQueue,
  withQueue,
} from './messageQueues'

interface SendQueueOptions {
  status: Readonly<Ref<ComposerStatus>>
  /** Whether the conversation can take a message now. */
  isReady?: Readonly<Ref<boolean>>
  /** State that affects validation. A rejected message is retried when it changes. */
  conditions: () => unknown
  submit: (submission: QueuedSubmission, accept: () => void) => boolean
}

/** Queues messages while an answer is streaming and sends them one by one. */
export function useMessageSendQueue({ status, isReady, conditions, submit }: SendQueueOptions) {
  const store = useQueueStore()
  const { uid } = useAuthState()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const key = computed(() =>
    currentWorkspaceId.value && selectedConversationId.value
      ? queueKey(currentWorkspaceId.value, selectedConversationId.value)
      : null,
  )
  const queue = computed(() => (key.value && store.queues.get(key.value)) || [])

  /** The queue whose first message was rejected. Retried when `conditions` change. */
  const blockedKey = shallowRef<string | null>(null)
  let isDraining = false

  function change(at: string, apply: (queue: readonly QueuedMessage[]) => readonly QueuedMessage[]) {
    store.queues = withQueue(store.queues, at, apply(store.queues.get(at) ?? []))
  }

  function drain({ forced = false } = {}) {
    // Captured, since another conversation may be opened meanwhile.
    const at = key.value
    if (!at || status.value !== 'idle' || isReady?.value === false || isDraining) return
    if (at === blockedKey.value && !forced) return
    const head = store.queues.get(at)?.[0]
    if (!head || head.status === 'sending') return

    isDraining = true
    const setHead = (next: QueuedMessage['status']) =>
      change(at, (items) => items.map((item) => (item.id === head.id ? { ...item, status: next } : item)))
    setHead('sending')
    let isSent = false
    try {
      isSent = submit(head.submission, () => {})
    } finally {
      if (isSent) change(at, (items) => items.filter(({ id }) => id !== head.id))
      else setHead('waiting')
      blockedKey.value = isSent ? null : at
      isDraining = false
    }
  }

  function edit(apply: (queue: readonly QueuedMessage[]) => readonly QueuedMessage[]) {
    if (!key.value) return false
    change(key.value, apply)
    blockedKey.value = null
    drain({ forced: true })
    return true
  }

  const isKept = (id: string) => (item: QueuedMessage) => item.id !== id || item.status === 'sending'

  watch(
    uid,
    (owner) => {
      if (store.ownerUid === owner) return
      store.returnToDrafts()
      store.ownerUid = owner
      blockedKey.value = null
    },
    { immediate: true, flush: 'sync' },
  )
  watch(
    [status, () => isReady?.value, key, queue, conditions],
    ([now, , at, , current], [before, , previousKey, , previous]) => {
      if (at !== previousKey || (now === 'idle' && before !== 'idle') || current !== previous)
        blockedKey.value = null
      drain()
    },
  )
  drain()

  return {
    items: computed(() =>
      queue.value.map(({ id, submission, status: itemStatus }) => ({
        id,
        text: submission.text,
        attachmentCount: submission.attachments.length,
        status: itemStatus,
      })),
    ),
    /** True if the first message was rejected, which blocks the others. */
    isBlocked: computed(() => key.value !== null && blockedKey.value === key.value),
    enqueue: (submission: QueuedSubmission) =>
      edit((items) => [...items, { id: crypto.randomUUID(), submission, status: 'waiting' }]),
    remove: (id: string) => void edit((items) => items.filter(isKept(id))),
    clear: () => void edit((items) => items.filter((item) => item.status === 'sending')),
    /** Removes a message from the queue and returns it for editing. */
    takeForEdit(id: string): QueuedSubmission | null {
      const taken = queue.value.find((item) => item.id === id && item.status === 'waiting')
      if (!taken) return null
      edit((items) => items.filter(isKept(id)))
      return taken.submission
    },
    adoptConversationQueue(
      provisionalId: string,
      canonicalId: string,
      workspaceId = currentWorkspaceId.value,
    ) {
      if (!workspaceId || !isAdoptedPair(provisionalId, canonicalId)) return false
      const from = queueKey(workspaceId, provisionalId)
      const to = queueKey(workspaceId, canonicalId)
      store.queues = withAdoptedQueue(store.queues, from, to)
      if (blockedKey.value === from) blockedKey.value = to
      return true
    },
  }
}

/** The first queued message of each conversation, for the sidebar. */
export function useQueuedTexts() {
  const store = useQueueStore()
  const { currentWorkspaceId } = useCurrentWorkspace()
  return (conversationId: string) =>
    store.queues.get(queueKey(currentWorkspaceId.value ?? '', conversationId))?.[0]?.submission.text
}

const queueKey = (workspaceId: string, conversationId: string) => `${workspaceId}:${conversationId}`

const useQueueStore = () => singleton('composer-message-queues', createQueueStore)

function createQueueStore() {
  const store = shallowReactive({ queues: new Map() as MessageQueues, ownerUid: '', returnToDrafts })

  const keysOf = (conversationId?: string) =>
    [...store.queues.keys()].filter((key) => !conversationId || key.endsWith(`:${conversationId}`))

  const messagesIn = (keys: readonly string[]) =>
    keys.flatMap((key) => {
      const separator = key.indexOf(':')
      const workspaceId = key.slice(0, separator)
      const conversationId = toCanonicalConversationId(key.slice(separator + 1))
      return (store.queues.get(key) ?? []).map(({ submission: { text, attachments, mentions } }) => ({
        workspaceId,
        conversationId,
        content: text,
        attachments,
        mention: mentions[0],
      }))
    })

  /**
   * Queues are only kept in memory, so they are moved to the drafts when the page, session or
   * conversation ends.
   */
  function returnToDrafts(conversationId?: string) {
    const keys = keysOf(conversationId)
    const unsent = messagesIn(keys)
    for (const key of keys) store.queues = withQueue(store.queues, key, [])
    returnUnsentMessages(store.ownerUid, unsent)
  }

  addEventListener('pagehide', () => returnToDrafts())
  onConversationForgotten((conversationId) => returnToDrafts(conversationId))
  registerUnsentSource(() => messagesIn(keysOf()))
  return store
}
