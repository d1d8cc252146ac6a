import { effectScope, shallowReactive, shallowRef, watch } from 'vue'
import { useService } from '@/foundation/runtime/services'
import { onConversationForgotten } from '@/server-state/access/forgotten'
import { readConversation } from '@/server-state/access/readConversation'
import type { Laboratory } from '@/server-state/laboratory/createLaboratory'
import {
  mergeIncomingMessages,
  refetchConversationHistory,
} from '@/server-state/messages/messageHistoryWriters'
import { useRealtimeListener } from '@/server-state/realtime/useRealtimeListener'
import { createOutbox } from '@/server-state/sending/outbox'
import { classifySendError, isOffline } from '@/server-state/sending/sendFailure'
import { useAuthState } from '@/session/state/useAuthState'
import { explanationOf } from '@/ui/errors/errorText'
import { type PendingLabAsk, toSentMessage } from './labAsks'
import { useRunningConversations } from './useRunningConversations'

interface LabAskStoreOptions extends Pick<Laboratory, 'historyScope' | 'useConversationFinder'> {
  /** Makes a question that has lost its place a kept text. */
  keepText: (ask: PendingLabAsk) => void
}

const ACK_TIMEOUT_MS = 15_000
/** Events usually come before the response. */
const EVENT_PATIENCE_MS = 3_000

const stores = new Map<string, LabAskStore>()

export type LabAskStore = ReturnType<typeof createLabAskStore>

/** A lab's questions, which go on while other pages are open. */
export function useLabAskStore(options: LabAskStoreOptions): LabAskStore {
  const store = stores.get(options.historyScope) ?? effectScope(true).run(() => createLabAskStore(options))!
  stores.set(options.historyScope, store)
  return store
}

/**
 * Sends questions and keeps them until they are in the history. The response contains no ids, so they come
 * from events, or from refetching if those are lost.
 */
export function createLabAskStore({ historyScope, useConversationFinder, keepText }: LabAskStoreOptions) {
  const { uid } = useAuthState()
  const queryClient = useService('$queryClient')
  const findConversation = useConversationFinder()
  const running = useRunningConversations()
  const asks = shallowRef<readonly PendingLabAsk[]>([])
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  /** Row keys by message id, so that a question keeps its row. */
  const rowKeys = shallowReactive(new Map<string, string>())

  const find = (trackingId: string | undefined) => asks.value.find((ask) => ask.trackingId === trackingId)

  /** Their responses and events come to this window. */
  const sentHere = new Set<string>()
  const isBeingSentHere = (trackingId: string) =>
    sentHere.has(trackingId) && find(trackingId)?.failure === null

  const outbox = createOutbox<Omit<PendingLabAsk, 'viewKey'>>(historyScope, {
    show(stored) {
      if (isBeingSentHere(stored.trackingId)) return
      const known = find(stored.trackingId)
      const ask = { ...stored, viewKey: known?.viewKey ?? null }
      asks.value = known ? asks.value.map((each) => (each === known ? ask : each)) : [...asks.value, ask]
      if (!ask.failure) awaitEvent(ask)
    },
    hide(trackingId) {
      if (!isBeingSentHere(trackingId)) forget(trackingId)
    },
  })

  function stopTimer(trackingId: string) {
    clearTimeout(timers.get(trackingId))
    timers.delete(trackingId)
  }

  function forget(trackingId: string) {
    stopTimer(trackingId)
    asks.value = asks.value.filter((ask) => ask.trackingId !== trackingId)
  }

  function update(trackingId: string, fields: Partial<PendingLabAsk>) {
    const known = find(trackingId)
    if (!known) return
    const ask = { ...known, ...fields }
    asks.value = asks.value.map((each) => (each === known ? ask : each))
    const { viewKey: _, ...stored } = ask
    if (ask.messageId) outbox.delete(trackingId)
    else outbox.put(trackingId, stored)
  }

  function fail(trackingId: string, failure: PendingLabAsk['failure']) {
    stopTimer(trackingId)
    const ask = find(trackingId)
    if (ask && !ask.messageId) update(trackingId, { failure })
  }

  function awaitEvent({ trackingId }: PendingLabAsk) {
    stopTimer(trackingId)
    const timeOut = () => {
      fail(trackingId, { kind: 'unknown', code: 'ack-timeout', message: '' })
      void lookFor(trackingId)
    }
    timers.set(trackingId, setTimeout(timeOut, ACK_TIMEOUT_MS))
  }

  /** Checks whether a question without an event has arrived. */
  async function lookFor(trackingId: string) {
    const ask = find(trackingId)
    if (!ask || ask.messageId || ask.failure?.kind === 'rejected') return
    if (ask.conversationId) return refetchConversationHistory(queryClient, uid.value, ask.conversationId)
    const conversationId = await findConversation(toSentMessage(ask, uid.value)).catch(() => undefined)
    if (conversationId && find(trackingId)?.conversationId === null) update(trackingId, { conversationId })
  }
  function lookForAll() {
    for (const { trackingId, conversationId } of asks.value) {
      // It may have been deleted while nobody listened.
      if (conversationId) void readConversation(uid.value, conversationId)
      void lookFor(trackingId)
    }
  }

  watch(
    uid,
    (owner) => {
      for (const { trackingId } of asks.value) stopTimer(trackingId)
      asks.value = []
      outbox.open(owner)
      lookForAll()
    },
    { immediate: true, flush: 'sync' },
  )
  useRealtimeListener('handshake', lookForAll)

  function acknowledge({ trackingId, conversationId }: PendingLabAsk, id: string) {
    running.markRunning(id)
    if (conversationId !== id) update(trackingId, { conversationId: id })
  }

  /** Call when the question is in the history, has another place, or is deleted by its writer. */
  function remove(trackingId: string) {
    forget(trackingId)
    outbox.delete(trackingId)
  }
  function keep(ask: PendingLabAsk) {
    keepText(ask)
    remove(ask.trackingId)
  }

  onConversationForgotten((id, isOwnDeletion) => {
    for (const ask of asks.value.filter(({ conversationId }) => conversationId === id))
      if (isOwnDeletion || ask.messageId) remove(ask.trackingId)
      else keep(ask)
  })

  useRealtimeListener('conversation:created', ({ trackingId, conversation }) => {
    const ask = find(trackingId)
    if (ask) acknowledge(ask, conversation.id)
  })

  useRealtimeListener('conversation:message', ({ trackingId, conversationId: id, message }) => {
    const ask = find(trackingId)
    if (!ask) return
    acknowledge(ask, id)
    const incoming = { conversationId: id, messages: [message], seedWorkspaceId: historyScope }
    mergeIncomingMessages(queryClient, uid.value, incoming)
    void refetchConversationHistory(queryClient, uid.value, id)
    if (message.role !== 'USER') return
    // The history updates a tick later. The row stays until then.
    stopTimer(ask.trackingId)
    update(ask.trackingId, { messageId: message.id, failure: null })
  })

  return {
    asks,
    rowKeys,
    running,
    update,
    add(ask: PendingLabAsk, send: () => Promise<unknown>) {
      sentHere.add(ask.trackingId)
      asks.value = [...asks.value, ask]
      update(ask.trackingId, {})
      running.expectRun(ask.conversationId)
      awaitEvent(ask)
      const wasOffline = isOffline()
      send().then(
        () => setTimeout(lookFor, EVENT_PATIENCE_MS, ask.trackingId),
        (error) => {
          const { message, ...kind } = classifySendError(error, wasOffline)
          fail(ask.trackingId, { ...kind, message: (message && explanationOf(error)) ?? '' })
          void lookFor(ask.trackingId)
        },
      )
    },
    remove,
    keep,
  }
}
