import type {
  ConversationStatusEvent,
  StreamChunkEvent,
  StreamEndedEvent,
  StreamErrorEvent,
} from '@api/events'
import type { QueryClient } from '@tanstack/vue-query'
import { promiseTimeout } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import { readAgain } from '../cache/readAgain'
import { isCanonicalConversationId } from '../conversations/conversationIds'
import { applyConversationStatus } from '../conversations/conversationWriters'
import { flattenMessagePages } from '../messages/historyPages'
import { cachedHistories, refetchConversationHistory } from '../messages/messageHistoryWriters'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { callSafely } from '../realtime/callSafely'
import { createIdentityGate, type EventSource } from '../realtime/identityGate'
import type { ConversationStreamRuntime } from './streamRuntime'

interface StreamCallbacks {
  onConversationStatusChanged?: (event: ConversationStatusEvent) => void
  onConversationStreamEnded?: (event: StreamEndedEvent) => void
  onConversationStreamErrored?: (event: StreamErrorEvent) => void
}

export interface StreamBinderOptions extends StreamCallbacks {
  source: EventSource
  settledUid: Readonly<Ref<string | null>>
  /** The conversation whose socket room this window has joined. */
  activeConversationId: Readonly<Ref<string | null>>
  /** The conversation on screen, on pages that don't join its room. */
  shownConversationId?: Readonly<Ref<string | null>>
  queryClient: QueryClient
  streams: ConversationStreamRuntime
}

const CHUNK_WINDOW_MS = 25
/** After such a silence, the event that comes next may have got lost. Models may think for long. */
const SILENCE_MS = { whileAnswering: 30_000, afterAnswer: 3_000 }
/** Between attempts to read missed parts, which fail while no page has opened the conversation. */
const READ_AGAIN_MS = 3_000

/** Passes stream events to the runtime, and replaces live answers by the stored history when they end. */
export function bindConversationStreams(options: StreamBinderOptions) {
  const { source, activeConversationId, queryClient, streams } = options
  let heldChunks: StreamChunkEvent[] = []
  /** Answers of which no part was missed since a conversation was opened or the connection came back. */
  const followed = new Set<string>()
  let chunkWindow: ReturnType<typeof setTimeout> | undefined
  /** For each conversation whose answer this window follows. */
  const silences = new Map<string, ReturnType<typeof setTimeout>>()
  /** Questions whose answer has finished. Later status events about them are stale. */
  const answeredQuestions = new Set<string>()

  const gate = createIdentityGate({
    source,
    settledUid: options.settledUid,
    fallbackUid: () => streams.ownerUid,
    owns: (uid) => streams.ownerUid === uid,
    onHandshake() {
      joinRoom()
      catchUpWithService()
    },
    onDisconnect: flushChunks,
  })
  const stopWatching = watch(activeConversationId, joinRoom, { flush: 'sync' })

  function joinRoom() {
    followed.clear()
    const conversationId = activeConversationId.value
    if (gate.liveUid() && isCanonicalConversationId(conversationId))
      source.emit('conversation:join', { conversationId })
  }

  /** Events sent while disconnected are lost, so everything they may have changed is refetched. */
  function catchUpWithService() {
    silences.forEach(clearTimeout)
    const uid = gate.liveUid()
    if (!uid) return
    const open = activeConversationId.value ?? options.shownConversationId?.value
    void readAgain(queryClient, { queryKey: conversationQueryKeys.byUser(uid) })
    const reading = readAgain(queryClient, { queryKey: messageQueryKeys.byUser(uid) }).then(() => true)
    if (open) void settleFromHistory(uid, open, reading)
  }

  /** Drops live answers that the history contains completely. */
  async function settleFromHistory(
    uid: string,
    conversationId: string,
    reading: Promise<boolean>,
    candidates?: ReadonlySet<string>,
  ) {
    const token = gate.token()
    const isRead = await reading
    if (!isRead || !token.isCurrent()) return
    const stored = cachedHistories(queryClient, uid, conversationId)
      .flatMap(flattenMessagePages)
      .filter(({ id, status }) => status !== 'PENDING' && (candidates?.has(id) ?? true))
      .map(({ id }) => id)
    streams.settleMessages(conversationId, stored)
  }

  function awaitEvent(conversationId: string, patience: number) {
    clearTimeout(silences.get(conversationId))
    silences.set(conversationId, setTimeout(catchUpWithService, patience))
  }

  function flushChunks() {
    clearTimeout(chunkWindow)
    chunkWindow = undefined
    const chunks = heldChunks
    heldChunks = []
    const uid = gate.liveUid()
    if (uid) for (const chunk of chunks) consumeChunk(uid, chunk)
  }

  function consumeChunk(uid: string, chunk: StreamChunkEvent) {
    const { aiMessageId } = chunk
    const isReading = streams.gapIn(aiMessageId) !== undefined
    streams.consume({ kind: 'chunk', isFollowed: followed.has(aiMessageId), ...chunk })
    followed.add(aiMessageId)
    if (!isReading) void readMissedParts(uid, chunk)
  }

  /** Until the history has been read, the text ends where parts were missed. */
  async function readMissedParts(uid: string, { conversationId, aiMessageId }: StreamChunkEvent) {
    let gapAt = streams.gapIn(aiMessageId)
    while (gapAt !== undefined) {
      const isRead = await refetchConversationHistory(queryClient, uid, conversationId)
      if (isRead) streams.closeGap(aiMessageId, gapAt)
      else await promiseTimeout(READ_AGAIN_MS)
      gapAt = streams.gapIn(aiMessageId)
    }
  }

  gate.on('conversation:stream_chunk', (chunk, uid) => {
    awaitEvent(chunk.conversationId, SILENCE_MS.whileAnswering)
    if (chunkWindow !== undefined) {
      heldChunks.push(chunk)
      return
    }
    consumeChunk(uid, chunk)
    chunkWindow = setTimeout(flushChunks, CHUNK_WINDOW_MS)
  })

  gate.on('conversation:stream_ended', (event) => {
    flushChunks()
    streams.consume({ kind: 'ended', ...event })
    awaitEvent(event.conversationId, SILENCE_MS.afterAnswer)
    callSafely(() => options.onConversationStreamEnded?.(event))
  })

  gate.on('conversation:stream_error', (event) => {
    flushChunks()
    streams.consume({ kind: 'error', ...event })
    awaitEvent(event.conversationId, SILENCE_MS.afterAnswer)
    callSafely(() => options.onConversationStreamErrored?.(event))
  })

  gate.on('conversation:status_changed', (event, uid) => {
    flushChunks()
    const { conversationId, status, parentMessageId = '' } = event
    if (answeredQuestions.has(parentMessageId)) return
    const isIdle = status === 'IDLE'
    if (isIdle) clearTimeout(silences.get(conversationId))
    if (isIdle && parentMessageId) answeredQuestions.add(parentMessageId)
    if (!isIdle) streams.markActive(conversationId, parentMessageId)
    const { settlementCandidates, hasNewerGeneration } = isIdle
      ? streams.quiesceForIdle(conversationId, parentMessageId)
      : { settlementCandidates: undefined, hasNewerGeneration: false }
    // Otherwise the IDLE event is about an earlier answer.
    if (!hasNewerGeneration) {
      applyConversationStatus(queryClient, uid, event)
      callSafely(() => options.onConversationStatusChanged?.(event))
    }
    if (!settlementCandidates) return
    const reading = refetchConversationHistory(queryClient, uid, conversationId)
    void settleFromHistory(uid, conversationId, reading, settlementCandidates)
  })

  return {
    dispose() {
      flushChunks()
      silences.forEach(clearTimeout)
      stopWatching()
      gate.dispose()
    },
  }
}
