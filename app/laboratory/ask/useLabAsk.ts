import type { Message } from '@api/records'
import { computed, type Ref, watch } from 'vue'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { newestTime } from '@/server-state/sending/isCopyOf'
import { useAuthState } from '@/session/state/useAuthState'
import type { LabAskStore } from './labAskStore'
import {
  findStoredCopy,
  type LabQuestion,
  type LabRequest,
  type LabSetup,
  type PendingLabAsk,
  toPendingRow,
  toRequest,
} from './labAsks'

interface LabAskOptions {
  store: LabAskStore
  historyScope: string
  conversationId: Readonly<Ref<string | null>>
  /** Identifies the open transcript, also before it has a conversation. */
  viewKey: Readonly<Ref<string>>
  /** The shown conversation's stored messages; undefined until they are loaded. */
  history: Readonly<Ref<Message[] | undefined>>
  /** The lab's conversations; undefined until they are loaded. */
  listed: () => readonly { createdAt: string; updatedAt: string }[] | undefined
  send: (request: LabRequest) => Promise<unknown>
  /** The service has created the conversation of the first question that is shown. */
  onAdopted: (conversationId: string) => void
  /** A first question has failed, and the page in which it was asked isn't open any more. */
  onFailedElsewhere: (ask: PendingLabAsk) => void
}

/** The questions of the open transcript that aren't in the history yet. */
export function useLabAsk(options: LabAskOptions) {
  const { store, historyScope, conversationId, viewKey, history, listed, send } = options
  const { onAdopted, onFailedElsewhere } = options
  const { uid } = useAuthState()
  const { asks, running, rowKeys } = store

  const shownAsks = computed(() =>
    asks.value.filter((ask) =>
      conversationId.value ? ask.conversationId === conversationId.value : ask.viewKey === viewKey.value,
    ),
  )

  // First questions from before the page was left or reloaded show up in the new page.
  for (const ask of asks.value)
    if (!ask.conversationId && !conversationId.value) store.update(ask.trackingId, { viewKey: viewKey.value })

  function follow() {
    const begun = asks.value.find((ask) => ask.viewKey === viewKey.value && ask.conversationId)
    if (begun?.conversationId && !conversationId.value) {
      // Questions that were refused before stay in their transcript.
      for (const { trackingId } of shownAsks.value)
        store.update(trackingId, { conversationId: begun.conversationId })
      onAdopted(begun.conversationId)
    }
    for (const ask of asks.value) {
      const isShownElsewhere = ask.viewKey !== null && ask.viewKey !== viewKey.value
      if (ask.failure && !ask.conversationId && isShownElsewhere) onFailedElsewhere(ask)
    }
  }
  watch([asks, viewKey], follow, { immediate: true })

  watch([history, shownAsks], ([messages = []]) => {
    for (const ask of shownAsks.value) {
      const copy = findStoredCopy(ask, uid.value, messages)
      if (!copy) continue
      rowKeys.set(copy.id, ask.localMessageId)
      store.remove(ask.trackingId)
    }
  })

  return {
    ask(question: LabQuestion, setup: LabSetup) {
      const trackingId = crypto.randomUUID()
      const ask: PendingLabAsk = {
        trackingId,
        localMessageId: `local-${historyScope}:${trackingId}`,
        conversationId: conversationId.value,
        viewKey: conversationId.value ? null : viewKey.value,
        question,
        setup,
        createdAt: new Date().toISOString(),
        after: newestTime(conversationId.value ? history.value : listed()),
        failure: null,
      }
      store.add(ask, () => send(toRequest(ask)))
    },
    remove: ({ trackingId }: PendingLabAsk) => store.remove(trackingId),
    /** The shown conversation's questions that could not be sent. */
    failedAsks: computed(() => shownAsks.value.filter(({ failure }) => failure)),
    pendingRows: computed(() => shownAsks.value.map((ask) => toPendingRow(ask, uid.value))),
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
