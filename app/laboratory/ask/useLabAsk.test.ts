import { EventEmitter } from 'node:events'
import { ClientError } from '@api/ClientError'
import type { Message } from '@api/records'
import { afterEach, expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import { provideService } from '@/foundation/runtime/services'
import type { RealtimeClient } from '@/server-state/realtime/useRealtime'
import { conversation, minute, question } from '@/server-state/testing/records'
import { mockApi, signIn, startSignedInApp, use } from '@/server-state/testing/signedInApp'
import { createLabAskStore } from './labAskStore'
import type { LabRequest } from './labAsks'
import { useLabAsk } from './useLabAsk'

const PROMPT = 'Tea or coffee?'
const stored = question({ id: 'stored', conversationId: 'created', content: PROMPT, createdAt: minute(1) })

afterEach(() => vi.useRealTimers())

/** Asks a question. Each returned function simulates one event. */
function askOne(shownId: string | null = null, messages?: Message[], storedIn?: string) {
  vi.useFakeTimers()
  startSignedInApp()
  mockApi('getSingleConversation')
  const channel = new EventEmitter()
  provideService('$realtime', { channel } as unknown as RealtimeClient)
  const conversationId = ref(shownId)
  const history = shallowRef(messages)
  const onAdopted = vi.fn((id: string) => {
    conversationId.value = id
  })

  let refuse = (_error: unknown) => {}
  let respond = (_: unknown) => {}
  const send = vi.fn(
    (_request: LabRequest) =>
      new Promise((resolve, reject) => {
        respond = resolve
        refuse = reject
      }),
  )
  const useConversationFinder = () => async () => storedIn
  const asks = use(() =>
    useLabAsk({
      store: createLabAskStore({ historyScope: 'council', useConversationFinder, keepText: () => {} }),
      historyScope: 'council',
      conversationId,
      viewKey: ref('new'),
      history,
      listed: () => [],
      send,
      onAdopted,
      onFailedElsewhere: () => {},
    }),
  )
  asks.ask({ prompt: PROMPT, useWebSearch: false, attachments: [] }, { askFrom: 'preset', choice: {} })
  const { trackingId } = send.mock.calls[0]![0]

  const steps = {
    refusal: () => refuse(new ClientError('http', 'QUESTION_REJECTED', { status: 422 })),
    async response() {
      respond(undefined)
      await vi.advanceTimersByTimeAsync(3_000)
    },
    timeout: () => vi.advanceTimersByTime(15_000),
    created: () =>
      channel.emit('conversation:created', { trackingId, conversation: conversation({ id: 'created' }) }),
    message() {
      channel.emit('conversation:message', { trackingId, conversationId: 'created', message: stored })
      history.value = [stored]
    },
    idle: () => channel.emit('conversation:status_changed', { conversationId: 'created', status: 'IDLE' }),
    reconnect: () => channel.emit('handshake'),
  }
  async function play(...names: (keyof typeof steps)[]) {
    for (const name of names) {
      await steps[name]()
      await vi.advanceTimersByTimeAsync(0)
    }
  }
  return { ...asks, history, onAdopted, play }
}

function ordersOf<Step>(steps: readonly Step[]): Step[][] {
  if (steps.length < 2) return [[...steps]]
  return steps.flatMap((first, index) => ordersOf(steps.toSpliced(index, 1)).map((rest) => [first, ...rest]))
}

test('in every order of events the question shows once, is adopted once, and the composer is freed', async () => {
  for (const order of ordersOf(['refusal', 'timeout', 'created', 'message', 'idle'] as const)) {
    const { play, history, pendingRows, withRowKey, onAdopted, isBusy } = askOne()
    const rowKey = pendingRows.value[0]!.localMessageId
    for (const step of order) {
      await play(step)
      const rows = [...(history.value ?? []).map(withRowKey), ...pendingRows.value]
      expect(
        rows.map((row) => row.localMessageId),
        `${order} at ${step}`,
      ).toEqual([rowKey])
    }
    expect(onAdopted).toHaveBeenCalledExactlyOnceWith('created')
    expect(isBusy.value, String(order)).toBe(false)
  }
})

test.each([
  ['refusal', 'rejected'],
  ['timeout', 'unknown'],
] as const)('a %s fails the question as %s and frees the composer', async (step, kind) => {
  const { play, pendingRows, isBusy } = askOne()
  expect(isBusy.value).toBe(true)
  await play(step)
  expect(pendingRows.value).toMatchObject([{ status: 'FAILED', sendFailure: { kind } }])
  expect(isBusy.value).toBe(false)
})

test('a run whose end was missed stops counting after a reconnect', async () => {
  const { play, isBusy } = askOne()
  await play('created', 'message')
  expect(isBusy.value).toBe(true)
  await play('reconnect')
  expect(isBusy.value).toBe(false)
})

test('a question whose event was missed gives way to its stored copy, not to an earlier equal one', async () => {
  const earlier = question({ id: 'earlier', content: PROMPT })
  const { play, history, pendingRows } = askOne('created', [earlier])
  await play('timeout')
  expect(pendingRows.value).toHaveLength(1)
  history.value = [earlier, stored]
  await play('reconnect')
  expect(pendingRows.value).toEqual([])
})

test('a first question opens its conversation also where no events get through', async () => {
  const { play, history, pendingRows, onAdopted } = askOne(null, undefined, 'created')
  await play('response')
  expect(onAdopted).toHaveBeenCalledExactlyOnceWith('created')
  history.value = [stored]
  await play('timeout')
  expect(pendingRows.value).toEqual([])
})

test('another user neither sees the question nor adopts its conversation', async () => {
  const { play, pendingRows, onAdopted } = askOne()
  signIn('omid')
  await play('created', 'timeout')
  expect(pendingRows.value).toEqual([])
  expect(onAdopted).not.toHaveBeenCalled()
})
