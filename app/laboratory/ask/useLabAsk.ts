import type { Message } from '@api/records'
import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { useRealtimeListener } from '@/conversation/page/useRealtimeListener'
import { useService } from '@/foundation/runtime/services'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import {
  mergeIncomingMessages,
  refetchConversationHistory,
} from '@/server-state/messages/messageHistoryWriters'
import { classifySendError, isOffline } from '@/server-state/sending/sendFailure'
import { useAuthState } from '@/session/state/useAuthState'
import { explanationOf } from '@/ui/errors/errorText'
import {
  findStoredCopy,
  type LabQuestion,
  type LabSetup,
  type PendingLabAsk,
  toPendingRow,
  toRequest,
} from './labAsks'
import { useRunningConversations } from './useRunningConversations'

interface LabAskOptions {
  historyScope: string
  conversationId: Readonly<Ref<string | null>>
  /** The shown conversation's stored messages; undefined until they are loaded. */
  history: Readonly<Ref<Message[] | undefined>>
  /** The service has created the conversation of a first question. */
  onAdopted: (conversationId: string) => void
  /** Called on unmount with unconfirmed questions, so that drafts can keep their texts. */
  onUnsentLeft: (unsent: readonly PendingLabAsk[], asker: string) => void
}

const ACK_TIMEOUT_MS = 15_000

/** Sends questions and keeps each on screen until the service's copy replaces it. Only events acknowledge. */
export function useLabAsk({ historyScope, conversationId, history, onAdopted, onUnsentLeft }: LabAskOptions) {
  const { uid } = useAuthState()
  const queryClient = useService('$queryClient')
  const persistence = useService('$persistence')
  const running = useRunningConversations()
  let hasLeft = false

  const asks = shallowRef<PendingLabAsk[]>([])
  const shownAsks = computed(() => asks.value.filter((ask) => ask.conversationId === conversationId.value))
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  /** Local ids by message id: a question keeps its row when its stored copy takes over. */
  const rowKeys = shallowReactive(new Map<string, string>())

  const find = (trackingId: string | undefined) => asks.value.find((ask) => ask.trackingId === trackingId)

  function update(trackingId: string, fields: Partial<PendingLabAsk>) {
    asks.value = asks.value.map((ask) => (ask.trackingId === trackingId ? { ...ask, ...fields } : ask))
  }

  function stopTimer(trackingId: string) {
    clearTimeout(timers.get(trackingId))
    timers.delete(trackingId)
  }

  function discard({ trackingId }: PendingLabAsk) {
    stopTimer(trackingId)
    asks.value = asks.value.filter((ask) => ask.trackingId !== trackingId)
  }

  function fail(trackingId: string, failure: PendingLabAsk['failure']) {
    stopTimer(trackingId)
    if (!find(trackingId)?.messageId) update(trackingId, { failure })
  }

  function timeOut(trackingId: string) {
    fail(trackingId, { kind: 'unknown', code: 'ack-timeout', message: '' })
    const id = find(trackingId)?.conversationId
    if (id) void refetchConversationHistory(queryClient, uid.value, id)
  }

  function ask(question: LabQuestion, setup: LabSetup) {
    const trackingId = crypto.randomUUID()
    const asker = uid.value
    const newestId = history.value && (history.value.at(-1)?.id ?? null)
    const pending: PendingLabAsk = {
      trackingId,
      localMessageId: `local-${historyScope}:${trackingId}`,
      conversationId: conversationId.value,
      question,
      setup,
      createdAt: new Date().toISOString(),
      failure: null,
      previousMessageId: conversationId.value ? newestId : null,
    }
    asks.value = [...asks.value, pending]
    running.expectRun(conversationId.value)
    timers.set(trackingId, setTimeout(timeOut, ACK_TIMEOUT_MS, trackingId))
    const wasOffline = isOffline()
    setup.send(toRequest(pending)).catch((error) => {
      const { message, ...kind } = classifySendError(error, wasOffline)
      const failure = { ...kind, message: (message && explanationOf(error)) ?? '' }
      fail(trackingId, failure)
      if (hasLeft && uid.value === asker) onUnsentLeft([{ ...pending, failure }], asker)
    })
  }

  /** The first event that names the conversation wins. */
  function acknowledge({ trackingId, conversationId: knownId }: PendingLabAsk, id: string) {
    running.markRunning(id)
    if (knownId) return
    update(trackingId, { conversationId: id })
    onAdopted(id)
  }

  useRealtimeListener('conversation:created', ({ trackingId, conversation }) => {
    const pending = find(trackingId)
    if (pending) acknowledge(pending, conversation.id)
  })

  useRealtimeListener('conversation:message', ({ trackingId, conversationId: id, message }) => {
    const pending = find(trackingId)
    if (!pending) return
    acknowledge(pending, id)
    const incoming = { conversationId: id, messages: [message], seedWorkspaceId: historyScope }
    mergeIncomingMessages(queryClient, persistence.message, uid.value, incoming)
    void refetchConversationHistory(queryClient, uid.value, id)
    if (message.role !== 'USER') return
    if (id !== conversationId.value) return discard(pending)
    // The history query reports the merge a tick later; until then the row stays.
    stopTimer(pending.trackingId)
    update(pending.trackingId, { messageId: message.id, failure: null })
  })

  watch([history, shownAsks], ([messages = []]) => {
    for (const pending of shownAsks.value) {
      const copy = findStoredCopy(pending, messages)
      if (!copy) continue
      rowKeys.set(copy.id, pending.localMessageId)
      discard(pending)
    }
  })

  function clear() {
    asks.value.forEach(discard)
  }
  const unsentAsks = () => asks.value.filter(({ messageId }) => !messageId)

  function leave(isLost: (ask: PendingLabAsk) => boolean, asker = uid.value) {
    const unsent = unsentAsks().filter(isLost)
    if (unsent.length) onUnsentLeft(unsent, asker)
    clear()
  }
  watch(uid, (_, asker) => leave(() => true, asker), { flush: 'sync' })
  useEventListener('pagehide', () => leave(() => true))
  onScopeDispose(() => {
    hasLeft = true
    // Those on their way may still arrive.
    leave(({ failure }) => failure !== null)
  })

  return {
    ask,
    discard,
    unsentAsks,
    /** The shown conversation's questions that could not be sent. */
    failedAsks: computed(() => shownAsks.value.filter(({ failure }) => failure)),
    pendingRows: computed(() => shownAsks.value.map((pending) => toPendingRow(pending, uid.value))),
    /** A question is on its way, or its answer has not ended. */
    isBusy: computed(
      () => shownAsks.value.some(({ failure }) => !failure) || running.has(conversationId.value),
    ),
    withRowKey(message: ChatMessage): ChatMessage {
      const localMessageId = rowKeys.get(message.id)
      return localMessageId ? { ...message, localMessageId } : message
    },
  }
}
