import { QueryClient, QueryObserver } from '@tanstack/vue-query'
import { promiseTimeout } from '@vueuse/core'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { newHistory } from '../messages/historyPages'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { createFakeSocket } from '../testing/fakeSocket'
import { answer, conversation } from '../testing/records'
import { bindConversationStreams } from './streamBinder'
import { type ConversationStreamRuntime, createConversationStreamRuntime } from './streamRuntime'

const conversationId = 'conversation'
const detail = conversationQueryKeys.detail('sara', conversationId)
const settledUid = ref<string | null>('sara')
const activeConversationId = ref<string | null>(null)
const onConversationStatusChanged = vi.fn()

let socket: ReturnType<typeof createFakeSocket>
let streams: ConversationStreamRuntime
let queryClient: QueryClient
let binder: ReturnType<typeof bindConversationStreams>

beforeEach(() => {
  vi.useFakeTimers()
  settledUid.value = 'sara'
  activeConversationId.value = null
  onConversationStatusChanged.mockReset()
  socket = createFakeSocket()
  streams = createConversationStreamRuntime({ extractReasoning: () => [] })
  streams.setOwner('sara')
  queryClient = new QueryClient()
  queryClient.setQueryData(detail, conversation())
  binder = bindConversationStreams({
    source: socket,
    settledUid,
    activeConversationId,
    queryClient,
    streams,
    onConversationStatusChanged,
  })
  socket.receive('handshake')
})
afterEach(() => {
  binder.dispose()
  vi.useRealTimers()
})

const chunk = (seq: number, aiMessageId = 'answer') =>
  socket.receive('conversation:stream_chunk', {
    conversationId,
    aiMessageId,
    part: { type: 'text-delta', seq, text: `${seq}` },
  })
const status = (now: string) => socket.receive('conversation:status_changed', { conversationId, status: now })
const text = (id = 'answer') => streams.present([answer({ id, status: 'PENDING', content: '' })])[0]?.content

test('the first part shows at once, the next ones together 25 ms later', () => {
  chunk(0)
  expect(text()).toBe('0')
  vi.advanceTimersByTime(10)
  chunk(1)
  vi.advanceTimersByTime(10)
  // A service may leave out numbers.
  chunk(3)
  expect(text()).toBe('0')
  vi.advanceTimersByTime(5)
  expect(text()).toBe('013')
  chunk(4)
  chunk(5)
  socket.receive('conversation:stream_error', {
    conversationId,
    aiMessageId: 'answer',
    trackingId: 't',
    message: 'Broken',
    httpStatus: 500,
  })
  expect(text()).toBe('01345')
})

describe('after missed parts, the text goes on once the history has been read', () => {
  const read = vi.fn(() => promiseTimeout(100).then(() => newHistory([])))
  function open() {
    const queryKey = messageQueryKeys.history('sara', 'workspace', conversationId)
    new QueryObserver(queryClient, { queryKey, queryFn: read, retry: false }).subscribe(() => {})
  }

  test.each([
    ['at once', 100, () => {}],
    ['again 3 s after a refusal', 3_100, () => read.mockRejectedValueOnce(new Error('Refused'))],
  ])('%s', async (_, after, prepare) => {
    open()
    await vi.advanceTimersByTimeAsync(100)
    prepare()
    chunk(0)
    activeConversationId.value = conversationId
    chunk(2)
    await vi.advanceTimersByTimeAsync(25 + after - 1)
    expect(text()).toBe('0')
    await vi.advanceTimersByTimeAsync(1)
    expect(text()).toBe('02')
  })

  test('twice, if the first reading had begun before', async () => {
    open()
    chunk(2)
    await vi.advanceTimersByTimeAsync(199)
    expect(text()).toBe('')
    await vi.advanceTimersByTimeAsync(1)
    expect(text()).toBe('2')
  })

  test('when a page has opened the conversation', async () => {
    chunk(2)
    await vi.advanceTimersByTimeAsync(2_000)
    open()
    await vi.advanceTimersByTimeAsync(999)
    expect(text()).toBe('')
    await vi.advanceTimersByTimeAsync(101)
    expect(text()).toBe('2')
  })

  test('which is no longer tried once the answer has ended', async () => {
    read.mockClear().mockRejectedValue(new Error('Refused'))
    open()
    chunk(2)
    await vi.advanceTimersByTimeAsync(10_000)
    status('IDLE')
    await vi.advanceTimersByTimeAsync(3_000)
    const reads = read.mock.calls.length
    await vi.advanceTimersByTimeAsync(20_000)
    expect(read).toHaveBeenCalledTimes(reads)
  })
})

test.each([
  ['3 s after its end, if its conversation stays busy', ['ended'], 3_000],
  ['3 s after its end, if only another one is idle', ['ended', 'other idle'], 3_000],
  ['after 30 s of silence, if nothing tells that it has ended', [], 30_000],
  ['not after both', ['ended', 'idle'], null],
])('an answer is read again %s', (_, told, after) => {
  const read = vi.spyOn(queryClient, 'invalidateQueries')
  status('STREAMING')
  chunk(0)
  if (told.includes('ended'))
    socket.receive('conversation:stream_ended', { conversationId, aiMessageId: 'answer', buffer: [] })
  if (told.includes('idle')) status('IDLE')
  if (told.includes('other idle'))
    socket.receive('conversation:status_changed', { conversationId: 'other', status: 'IDLE' })
  read.mockClear()
  vi.advanceTimersByTime((after ?? 60_000) - 100)
  expect(read).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  expect(read.mock.calls.length > 0).toBe(after !== null)
})

test('an answer that a colleague gets in a conversation that is not open makes nothing read again', () => {
  const read = vi.spyOn(queryClient, 'invalidateQueries')
  status('BUSY')
  status('STREAMING')
  vi.advanceTimersByTime(60_000)
  expect(read).not.toHaveBeenCalled()
})

test('an idle report that the next answer has overtaken leaves the conversation busy', () => {
  status('STREAMING')
  chunk(0)
  socket.receive('conversation:stream_ended', { conversationId, aiMessageId: 'answer', buffer: [] })
  status('BUSY')
  status('IDLE')
  expect(queryClient.getQueryData(detail)).toMatchObject({ status: 'BUSY' })
  expect(onConversationStatusChanged).toHaveBeenCalledTimes(2)
  status('IDLE')
  expect(queryClient.getQueryData(detail)).toMatchObject({ status: 'IDLE' })
})

test('a room is joined once for each connection', () => {
  activeConversationId.value = 'local-conversation:1'
  activeConversationId.value = conversationId
  socket.receive('disconnect')
  activeConversationId.value = 'other'
  socket.receive('handshake')
  expect(socket.sent).toEqual([
    ['conversation:join', { conversationId }],
    ['conversation:join', { conversationId: 'other' }],
  ])
})

test('events count only for the user whom the service has confirmed', () => {
  chunk(0)
  socket.receive('disconnect')
  chunk(1)
  expect(text()).toBe('0')
  socket.receive('handshake')
  settledUid.value = null
  chunk(1)
  vi.advanceTimersByTime(25)
  expect(text()).toBe('01')
  settledUid.value = 'omid'
  streams.setOwner('omid')
  chunk(0)
  expect(text()).toBe('')
  binder.dispose()
  expect(socket.countListeners()).toBe(0)
})

test('an idle report about the last busy question counts, whatever an earlier answer left behind', () => {
  const report = (now: string) =>
    socket.receive('conversation:status_changed', { conversationId, status: now, parentMessageId: 'next' })
  socket.receive('conversation:stream_ended', { conversationId, aiMessageId: 'answer', buffer: [] })
  report('BUSY')
  status('STREAMING')
  report('IDLE')
  expect(queryClient.getQueryData(detail)).toMatchObject({ status: 'IDLE' })
})
