import {
  isCanonicalConversationId,
  isProvisionalConversationId,
  provisionalConversationId,
} from '../conversations/conversationIds'
import type { SendFailure } from './sendFailure'
import type { SendSnapshot } from './sendSnapshot'

export interface SendOperation {
  localMessageId: string
  /** Keeps the provisional id; row key and route use it. */
  conversationId: string
  canonicalConversationId: string | null
  currentTrackingId: string
  trackingIds: string[]
  status: 'PENDING' | 'FAILED' | 'ACKNOWLEDGED'
  failure: SendFailure | null
  /** An earlier attempt may have been stored without a response. */
  hasAmbiguousOutcome: boolean
  retryConfirmationOpen: boolean
  /** From an earlier visit or another window. It does nothing by itself. */
  isRestored: boolean
  snapshot: SendSnapshot
}

/** Without what only concerns one window. */
export type StoredOperation = Omit<SendOperation, 'isRestored' | 'retryConfirmationOpen'>

export interface AcknowledgeResult {
  localMessageId: string
  wasFirstAcknowledgement: boolean
}

const ACKNOWLEDGEMENT_TIMEOUT_MS = 15_000
/** Stops retrying if the server keeps reporting a conversation as busy. */
const MAX_BUSY_ATTEMPTS = 5

/** A state machine for messages from sending to acknowledgement. Uses neither network nor cache. */
export function createMessageSendLifecycle() {
  const operations = new Map<string, SendOperation>()
  const byTrackingId = new Map<string, SendOperation>()
  const ambiguous = new Map<string, Set<string>>()
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  const listeners = new Set<() => void>()

  function begin(snapshot: SendSnapshot): SendOperation {
    const { conversationId } = snapshot
    if (isProvisionalConversationId(conversationId)) {
      throw new Error('A send request cannot target a provisional conversation.')
    }
    if (snapshot.kind === 'message' && !isCanonicalConversationId(conversationId)) {
      throw new Error('An ordinary message must target a canonical conversation.')
    }
    const trackingId = crypto.randomUUID()
    const operation: SendOperation = {
      localMessageId: `local-message:${trackingId}`,
      conversationId: conversationId ?? provisionalConversationId(trackingId),
      canonicalConversationId: conversationId,
      currentTrackingId: trackingId,
      trackingIds: [trackingId],
      status: 'PENDING',
      failure: null,
      hasAmbiguousOutcome: false,
      retryConfirmationOpen: false,
      isRestored: false,
      snapshot: structuredClone(snapshot),
    }
    operations.set(operation.localMessageId, operation)
    ambiguous.set(operation.localMessageId, new Set())
    byTrackingId.set(trackingId, operation)
    awaitAcknowledgement(operation)
    notify()
    return copy(operation)
  }

  /** Shows a message as storage holds it. */
  function restore(stored: StoredOperation) {
    const { localMessageId, trackingIds, status, hasAmbiguousOutcome } = stored
    const known = operations.get(localMessageId)
    if (known?.status === 'ACKNOWLEDGED') return
    if (known) drop(known)
    const operation = { ...stored, retryConfirmationOpen: false, isRestored: true }
    operations.set(localMessageId, operation)
    ambiguous.set(localMessageId, new Set(hasAmbiguousOutcome ? trackingIds : []))
    for (const trackingId of trackingIds) byTrackingId.set(trackingId, operation)
    if (status === 'PENDING') awaitAcknowledgement(operation)
    notify()
  }

  function recordFailure(
    trackingId: string,
    { kind, code = 'request-error', message = null }: Pick<SendFailure, 'kind'> & Partial<SendFailure>,
  ): boolean {
    const operation = byTrackingId.get(trackingId)
    if (!operation || operation.status === 'ACKNOWLEDGED') return false
    const cleared = kind === 'rejected' && markAmbiguous(operation, trackingId, false)
    if (trackingId !== operation.currentTrackingId) {
      if (cleared) notify()
      return cleared
    }
    fail(operation, { kind, code, message })
    return true
  }

  /** Changes what a retry sends. */
  function amend(localMessageId: string, snapshot: SendSnapshot) {
    const operation = operations.get(localMessageId)
    if (!operation) return
    operation.snapshot = snapshot
    notify()
  }

  /** Returns what is to be sent now. Undefined if its writer has to confirm that first. */
  function requestRetry(localMessageId: string): SendOperation | undefined {
    const operation = operations.get(localMessageId)
    if (operation?.status !== 'FAILED') return
    if (!operation.hasAmbiguousOutcome) return attemptAgain(operation)
    operation.retryConfirmationOpen = true
    notify()
  }

  function confirmRetry(localMessageId: string): SendOperation | undefined {
    const operation = operations.get(localMessageId)
    if (operation?.status === 'FAILED' && operation.retryConfirmationOpen) return attemptAgain(operation)
  }

  function cancelRetry(localMessageId: string): boolean {
    const operation = operations.get(localMessageId)
    if (!operation?.retryConfirmationOpen) return false
    operation.retryConfirmationOpen = false
    notify()
    return true
  }

  function acknowledge(trackingId: string, canonicalConversationId: string): AcknowledgeResult | undefined {
    if (!isCanonicalConversationId(canonicalConversationId)) return undefined
    const operation = byTrackingId.get(trackingId)
    if (!operation) return undefined
    const wasFirstAcknowledgement = operation.status !== 'ACKNOWLEDGED'
    operation.trackingIds.forEach(stopWaiting)
    ambiguous.delete(operation.localMessageId)
    operation.status = 'ACKNOWLEDGED'
    operation.failure = null
    operation.hasAmbiguousOutcome = false
    operation.retryConfirmationOpen = false
    if (wasFirstAcknowledgement) operation.canonicalConversationId = canonicalConversationId
    // The text is stored now. Only the ids are still needed.
    operation.snapshot = { ...operation.snapshot, content: '', attachments: [], attachmentIds: [] }
    notify()
    return {
      localMessageId: operation.localMessageId,
      wasFirstAcknowledgement,
    }
  }

  /** Messages that have arrived can't be removed. */
  function remove(localMessageId: string): boolean {
    const operation = operations.get(localMessageId)
    if (!operation || operation.status === 'ACKNOWLEDGED') return false
    drop(operation)
    notify()
    return true
  }

  /** What hasn't arrived stays, until its writer finds it among the kept texts. */
  function forgetWorkspace(workspaceId: string) {
    const lost = [...operations.values()].filter(
      ({ status, snapshot }) => status === 'ACKNOWLEDGED' && snapshot.workspaceId === workspaceId,
    )
    lost.forEach(drop)
    if (lost.length) notify()
  }

  function reset() {
    for (const trackingId of [...timers.keys()]) stopWaiting(trackingId)
    for (const held of [operations, byTrackingId, ambiguous]) held.clear()
    notify()
  }

  function attemptAgain(operation: SendOperation): SendOperation {
    const trackingId = crypto.randomUUID()
    operation.currentTrackingId = trackingId
    operation.trackingIds.push(trackingId)
    operation.status = 'PENDING'
    operation.failure = null
    operation.retryConfirmationOpen = false
    operation.isRestored = false
    byTrackingId.set(trackingId, operation)
    awaitAcknowledgement(operation)
    notify()
    return copy(operation)
  }

  function awaitAcknowledgement(operation: SendOperation) {
    const trackingId = operation.currentTrackingId
    const timer = setTimeout(() => {
      timers.delete(trackingId)
      if (operations.get(operation.localMessageId) !== operation) return
      if (operation.status !== 'PENDING' || operation.currentTrackingId !== trackingId) return
      fail(operation, { kind: 'unknown', code: 'ack-timeout', message: null })
    }, ACKNOWLEDGEMENT_TIMEOUT_MS)
    timers.set(trackingId, timer)
  }

  function fail(operation: SendOperation, failure: SendFailure) {
    stopWaiting(operation.currentTrackingId)
    operation.status = 'FAILED'
    operation.failure = failure
    operation.retryConfirmationOpen = false
    if (failure.kind === 'unknown') markAmbiguous(operation, operation.currentTrackingId, true)
    notify()
  }

  function markAmbiguous(operation: SendOperation, trackingId: string, uncertain: boolean): boolean {
    const uncertainIds = ambiguous.get(operation.localMessageId)!
    const changed = uncertainIds.has(trackingId) !== uncertain
    if (uncertain) uncertainIds.add(trackingId)
    else uncertainIds.delete(trackingId)
    operation.hasAmbiguousOutcome = uncertainIds.size > 0
    if (!operation.hasAmbiguousOutcome) operation.retryConfirmationOpen = false
    return changed
  }

  function stopWaiting(trackingId: string) {
    clearTimeout(timers.get(trackingId))
    timers.delete(trackingId)
  }

  function drop(operation: SendOperation) {
    for (const trackingId of operation.trackingIds) {
      stopWaiting(trackingId)
      byTrackingId.delete(trackingId)
    }
    ambiguous.delete(operation.localMessageId)
    operations.delete(operation.localMessageId)
  }

  function notify() {
    for (const listener of [...listeners]) listener()
  }

  return {
    begin,
    restore,
    get: (localMessageId: string) => {
      const operation = operations.get(localMessageId)
      return operation && copy(operation)
    },
    /** In the order of writing, which the storage doesn't keep. */
    list: () => [...operations.values()].map(copy).sort(byTime),
    recordFailure,
    amend,
    requestRetry,
    confirmRetry,
    cancelRetry,
    acknowledge,
    remove,
    forgetWorkspace,
    reset,
    subscribe: (listener: () => void) => void listeners.add(listener),
  }
}

/** It was sent, and no response has named it. Those of the laboratory name nothing. */
export const mayHaveArrived = ({ status, hasAmbiguousOutcome, isRestored, snapshot }: SendOperation) =>
  (status === 'FAILED' && hasAmbiguousOutcome) ||
  (status === 'PENDING' && (isRestored || !!snapshot.laboratory))

/**
 * Another window asked first. This message is resent when that answer has finished. Its writer decides if it may
 * have arrived, or asks a laboratory, which costs more.
 */
export const waitsForAnswer = ({ failure, trackingIds, snapshot, ...operation }: SendOperation) =>
  !operation.isRestored &&
  !operation.hasAmbiguousOutcome &&
  !snapshot.laboratory &&
  failure?.code === 'conversation-busy' &&
  trackingIds.length <= MAX_BUSY_ATTEMPTS

const byTime = (a: SendOperation, b: SendOperation) =>
  Date.parse(a.snapshot.createdAt) - Date.parse(b.snapshot.createdAt)

function copy(operation: SendOperation): SendOperation {
  return { ...operation, trackingIds: [...operation.trackingIds] }
}
