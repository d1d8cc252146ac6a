import { ClientError } from '@api/ClientError'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { minute, snapshot } from '../testing/records'
import { classifySendError } from './sendFailure'
import { createMessageSendLifecycle, type SendOperation } from './sendLifecycle'

const toNew = { conversationId: null }
const network = new ClientError('network', 'no-response')
const refusal = new ClientError('http', 'CONTENT_TOO_LONG', { status: 422 })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('without an acknowledgement for 15 seconds a send has failed, and may still have arrived', () => {
  const lifecycle = createMessageSendLifecycle()
  const { localMessageId, currentTrackingId } = lifecycle.begin(snapshot(toNew))
  vi.advanceTimersByTime(14_999)
  expect(lifecycle.get(localMessageId)?.status).toBe('PENDING')
  vi.advanceTimersByTime(1)
  expect(lifecycle.get(localMessageId)).toMatchObject({
    status: 'FAILED',
    failure: { kind: 'unknown', code: 'ack-timeout' },
    hasAmbiguousOutcome: true,
  })
  expect(lifecycle.requestRetry(localMessageId)).toBeUndefined()
  const again = lifecycle.confirmRetry(localMessageId)!
  expect(again.localMessageId).toBe(localMessageId)
  expect(again.currentTrackingId).not.toBe(currentTrackingId)
  expect(lifecycle.acknowledge(currentTrackingId, 'created')?.wasFirstAcknowledgement).toBe(true)
  vi.advanceTimersByTime(60_000)
  expect(lifecycle.get(localMessageId)).toMatchObject({
    status: 'ACKNOWLEDGED',
    canonicalConversationId: 'created',
  })
  expect(lifecycle.acknowledge(again.currentTrackingId, 'created')?.wasFirstAcknowledgement).toBe(false)
})

test.each([
  [refusal, 'rejected', 'request-error', 'CONTENT_TOO_LONG'],
  [new ClientError('configuration', 'No endpoint'), 'rejected', 'request-error', 'No endpoint'],
  [new ClientError('http', 'Slow', { status: 408 }), 'unknown', 'timeout', null],
  [new ClientError('http', 'Slow', { status: 504 }), 'unknown', 'timeout', null],
  [new ClientError('http', 'Oh', { status: 500 }), 'unknown', 'server-error', null],
  [network, 'unknown', 'network', null],
  [new ClientError('network', 'network'), 'rejected', 'network', null],
  [
    new ClientError('http', 'Wait a moment', { status: 409, code: 'CONVERSATION_IS_BUSY' }),
    'rejected',
    'conversation-busy',
    'Wait a moment',
  ],
  [new Error('Odd'), 'unknown', 'request-error', 'Odd'],
])('%s means %s, %s', (error, kind, code, message) => {
  const lifecycle = createMessageSendLifecycle()
  const { currentTrackingId, localMessageId } = lifecycle.begin(snapshot())
  lifecycle.recordFailure(currentTrackingId, classifySendError(error))
  expect(lifecycle.get(localMessageId)?.failure).toEqual({ kind, code, message })
  expect(lifecycle.requestRetry(localMessageId)?.status).toBe(kind === 'rejected' ? 'PENDING' : undefined)
})

test('a send stays uncertain until the uncertain attempt itself is acknowledged or refused', () => {
  const lifecycle = createMessageSendLifecycle()
  const { localMessageId, currentTrackingId: first } = lifecycle.begin(snapshot())
  lifecycle.recordFailure(first, { kind: 'unknown' })
  lifecycle.requestRetry(localMessageId)
  const second = lifecycle.confirmRetry(localMessageId)!
  lifecycle.recordFailure(second.currentTrackingId, { kind: 'rejected' })
  expect(lifecycle.requestRetry(localMessageId)).toBeUndefined()
  lifecycle.recordFailure(first, { kind: 'rejected' })
  expect(lifecycle.get(localMessageId)).toMatchObject({
    hasAmbiguousOutcome: false,
    retryConfirmationOpen: false,
  })
  expect(lifecycle.requestRetry(localMessageId)).toBeDefined()
})

test('a stored message is shown as it was, and can still be acknowledged, retried or removed', () => {
  const before = createMessageSendLifecycle()
  const stored = [before.begin(snapshot(toNew)), before.begin(snapshot()), before.begin(snapshot())]
  const lifecycle = createMessageSendLifecycle()
  for (const operation of stored) lifecycle.restore(operation)
  vi.advanceTimersByTime(15_000)
  expect(lifecycle.list().map(({ status, conversationId }) => [status, conversationId])).toEqual(
    stored.map(({ conversationId }) => ['FAILED', conversationId]),
  )
  const [first, second, third] = stored.map(({ localMessageId }) => localMessageId) as [
    string,
    string,
    string,
  ]
  expect(lifecycle.acknowledge(stored[0]!.currentTrackingId, 'created')?.localMessageId).toBe(first)
  expect(lifecycle.remove(first)).toBe(false)
  expect(lifecycle.remove(second)).toBe(true)
  expect(lifecycle.requestRetry(third)).toBeUndefined()
  expect(lifecycle.confirmRetry(third)).toBeDefined()
  expect(lifecycle.list()).toHaveLength(2)
})

test('stored messages stand in the order in which they were written', () => {
  const before = createMessageSendLifecycle()
  const written = [0, 1, 2].map((count) => before.begin(snapshot({ createdAt: minute(count) })))
  const lifecycle = createMessageSendLifecycle()
  for (const index of [1, 2, 0]) lifecycle.restore(written[index]!)
  const ids = (operations: readonly SendOperation[]) => operations.map(({ localMessageId }) => localMessageId)
  expect(ids(lifecycle.list())).toEqual(ids(written))
})

test('what can only be a programming error throws', () => {
  const lifecycle = createMessageSendLifecycle()
  expect(() => lifecycle.begin(snapshot({ conversationId: 'local-conversation:1' }))).toThrow('provisional')
  expect(() => lifecycle.begin(snapshot({ kind: 'message', conversationId: null }))).toThrow('canonical')
})

describe('a random walk over everything that can happen', () => {
  test.each([1, 2, 3, 4, 5])('seed %i', (seed) => {
    let state = seed
    const random = (below: number) => {
      state = (state * 48271) % 2147483647
      return state % below
    }
    const lifecycle = createMessageSendLifecycle()
    const { localMessageId } = lifecycle.begin(snapshot())
    /** Attempts without a definite outcome. */
    const open = new Set(lifecycle.get(localMessageId)!.trackingIds)
    for (let step = 0; step < 300; step++) {
      const before = lifecycle.get(localMessageId)!
      const trackingId = before.trackingIds[random(before.trackingIds.length)]!
      const isCurrent = trackingId === before.currentTrackingId
      const action = random(6)
      if (action === 0) lifecycle.recordFailure(trackingId, { kind: 'unknown' })
      if (action === 1 && lifecycle.recordFailure(trackingId, { kind: 'rejected' })) open.delete(trackingId)
      if (action === 2) vi.advanceTimersByTime(5_000)
      if (action === 3) lifecycle.requestRetry(localMessageId)
      if (action === 4) lifecycle.confirmRetry(localMessageId)
      if (action === 5) lifecycle.cancelRetry(localMessageId)
      const after = lifecycle.get(localMessageId)!
      if (after.currentTrackingId !== before.currentTrackingId) open.add(after.currentTrackingId)
      if (action === 0 && isCurrent) open.add(trackingId)

      expect(after.status === 'FAILED').toBe(after.failure !== null)
      expect(after.retryConfirmationOpen && !after.hasAmbiguousOutcome).toBe(false)
      if (after.status === 'FAILED') expect(after.hasAmbiguousOutcome).toBe(open.size > 0)
    }
    lifecycle.acknowledge(lifecycle.get(localMessageId)!.trackingIds[0]!, 'conversation')
    expect(vi.getTimerCount()).toBe(0)
  })
})
