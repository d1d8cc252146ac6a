import type { Message } from '@api/records'
import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { useService } from '@/foundation/runtime/services'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import {
  mergeIncomingMessages,
  refetchConversationHistory,
} from '@/server-state/messages/messageHistoryWriters'
import { useRealtimeListener } from '@/server-state/realtime/useRealtimeListener'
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
  /** Call before a first question. The returned function finds its conversation if the event is lost. */
  findConversation: (question: string) => () => Promise<string | undefined>
  /** Called on unmount with unconfirmed questions, so that drafts can keep their texts. */
  onUnsentLeft: (unsent: readonly PendingLabAsk[], asker: string) => void
}

const ACK_TIMEOUT_MS = 15_000
/** Events usually come before the response. */
const EVENT_PATIENCE_MS = 3_000

/**
 * Sends questions and shows them until they are in the history. The response contains no ids, so they come
 * from events, or from refetching if those are lost.
 */
export function useLabAsk({
  historyScope,
  conversationId,
  history,
  onAdopted,
  findConversation,
  onUnsentLeft,
}: LabAskOptions) {
  const { uid } = useAuthState()
  const queryClient = useService('$queryClient')
  const running = useRunningConversations()
  /** Questions without a response when the page was left. */
  let leftOnTheirWay: PendingLabAsk[] = []

  const asks = shallowRef<PendingLabAsk[]>([])
  const shownAsks = computed(() => asks.value.filter((ask) => ask.conversationId === conversationId.value))
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  /** Row keys by message id, so that a question keeps its row. */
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

  /** Checks whether a question without an event has arrived. */
  async function lookFor({ trackingId, find: findNew }: PendingLabAsk) {
    const pending = find(trackingId)
    if (!pending || pending.messageId || pending.failure?.kind === 'rejected') return
    const known = pending.conversationId
    if (known) return refetchConversationHistory(queryClient, uid.value, known)
    const id = await findNew().catch(() => undefined)
    if (!id || find(trackingId)?.conversationId !== null) return
    update(trackingId, { conversationId: id })
    onAdopted(id)
  }
  useRealtimeListener('handshake', () => asks.value.forEach(lookFor))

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
      find: findConversation(question.prompt),
    }
    asks.value = [...asks.value, pending]
    running.expectRun(conversationId.value)
    const timeOut = () => {
      fail(trackingId, { kind: 'unknown', code: 'ack-timeout', message: '' })
      void lookFor(pending)
    }
    timers.set(trackingId, setTimeout(timeOut, ACK_TIMEOUT_MS))
    const wasOffline = isOffline()
    const onStored = () => setTimeout(lookFor, EVENT_PATIENCE_MS, pending)
    setup.send(toRequest(pending)).then(onStored, (error) => {
      const { message, ...kind } = classifySendError(error, wasOffline)
      const failure = { ...kind, message: (message && explanationOf(error)) ?? '' }
      fail(trackingId, failure)
      void lookFor(pending)
      if (leftOnTheirWay.some((left) => left.trackingId === trackingId))
        onUnsentLeft([{ ...pending, failure }], asker)
    })
  }

  /** Only the first event counts. */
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
    mergeIncomingMessages(queryClient, uid.value, incoming)
    void refetchConversationHistory(queryClient, uid.value, id)
    if (message.role !== 'USER') return
    if (id !== conversationId.value) return discard(pending)
    // The history updates a tick later. The row stays until then.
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
    leftOnTheirWay = unsentAsks().filter(({ failure }) => !failure)
    // Only failed ones, since others may still arrive.
    leave(({ failure }) => failure !== null)
  })

  return {
    ask,
    discard,
    unsentAsks,
    /** The shown conversation's questions that could not be sent. */
    failedAsks: computed(() => shownAsks.value.filter(({ failure }) => failure)),
    pendingRows: computed(() => shownAsks.value.map((pending) => toPendingRow(pending, uid.value))),
    /** True while a question is being sent or answered. */
    isBusy: computed(
      () => shownAsks.value.some(({ failure }) => !failure) || running.has(conversationId.value),
    ),
    withRowKey(message: ChatMessage): ChatMessage {
      const localMessageId = rowKeys.get(message.id)
      return localMessageId ? { ...message, localMessageId } : message
    },
  }
}
