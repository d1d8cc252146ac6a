import { expect, test, vi } from 'vitest'
import { startTestService } from '../../../service/testing/startTestService'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { openWindow } from '../testing/openWindow'

const until = <Value>(condition: () => Value) => vi.waitUntil(condition, { timeout: 20_000, interval: 5 })

async function start() {
  const service = await startTestService({ pace: 0.2, testing: true })
  const [workspace] = await service.as('mina').getAllWorkspaces()
  const workspaceId = workspace!.id
  return {
    service,
    open: () => openWindow(service, 'mina', workspaceId),
    stored: async (conversationId: string) =>
      (await service.as('mina').getMessages(workspaceId, conversationId, { limit: 30 })).messages,
  }
}

type Window = ReturnType<typeof openWindow>

/** Asks in a new conversation and opens it as soon as it has a name. */
async function ask(window: Window, content: string) {
  await until(() => window.connection.status.value === 'connected')
  const { localMessageId } = window.ask(content)
  const id = await until(() => window.sends.lifecycle.get(localMessageId)?.canonicalConversationId)
  window.show(id!)
  return id!
}

const answerIn = (window: Window, id: string) =>
  window.transcript(id).find(({ role }) => role === 'ASSISTANT')

const answerCount = (window: Window, id: string) =>
  window.transcript(id).filter(({ role, status }) => role === 'ASSISTANT' && status === 'COMPLETED').length

/** Collects what the person reads, until the answer is complete. */
async function watchAnswer(window: Window, id: string) {
  const texts: string[] = []
  await until(() => {
    const answer = answerIn(window, id)
    if (answer && answer.content !== texts.at(-1)) texts.push(answer.content)
    return answer?.status === 'COMPLETED'
  })
  await until(() => window.status(id) === 'idle')
  return texts
}

test('a question shows at once, and its answer grows without a gap', async () => {
  const { open, stored } = await start()
  const window = open()
  const { localMessageId, conversationId } = window.ask('Why is the sky blue?')
  expect(window.transcript(conversationId)).toMatchObject([{ id: localMessageId, status: 'PENDING' }])
  const id = (await until(() => window.sends.lifecycle.get(localMessageId)?.canonicalConversationId))!
  window.show(id)
  const texts = await watchAnswer(window, id)
  const final = (await stored(id))[1]!.content
  expect(texts.length).toBeGreaterThan(5)
  for (const text of texts) expect(final.startsWith(text)).toBe(true)
  expect(window.transcript(id)).toMatchObject([
    { localMessageId, content: 'Why is the sky blue?' },
    { content: final },
  ])
})

test('a window that opens in mid-answer shows it from the beginning', async () => {
  const { open, stored } = await start()
  const first = open()
  const id = await ask(first, 'demo:long')
  await until(() => (answerIn(first, id)?.content.length ?? 0) > 200)
  const second = open()
  second.show(id)
  const texts = await watchAnswer(second, id)
  const final = (await stored(id))[1]!.content
  for (const text of texts) expect(final.startsWith(text)).toBe(true)
  expect(texts.length).toBeGreaterThan(5)
  expect(await watchAnswer(first, id)).toEqual([final])
})

test('a cut connection mends itself, in mid-answer and over its end', async () => {
  const { service, open, stored } = await start()
  const window = open()
  const id = await ask(window, 'demo:long')
  await until(() => (answerIn(window, id)?.content.length ?? 0) > 100)
  service.realtime.cutSockets(['mina'])
  await until(() => window.connection.status.value !== 'connected')
  await watchAnswer(window, id)
  expect(answerIn(window, id)?.content).toBe((await stored(id))[1]!.content)
})

test('a response that comes after the end of the answer leaves the conversation idle', async () => {
  const { open, service } = await start()
  expect((await service.playMishap({ operation: 'createMessageAskingAI', respondLate: true })).ok).toBe(true)
  const window = open()
  const id = await ask(window, 'Hello')
  await watchAnswer(window, id)
  await until(() => window.sends.requestsUnderWay.size === 0)
  expect(window.status(id)).toBe('idle')
  expect(window.transcript(id)).toHaveLength(2)
})

test('a lost answer to the request loses nothing', async () => {
  const { open, service } = await start()
  await service.playMishap({ operation: 'createMessageAskingAI', loseResponse: true })
  const window = open()
  const id = await ask(window, 'Hello')
  await watchAnswer(window, id)
  expect(window.transcript(id)).toMatchObject([{ status: 'COMPLETED' }, { status: 'COMPLETED' }])
})

test('a new conversation whose response and events were lost is found in the list', async () => {
  const { open, service, stored } = await start()
  const window = open()
  const [workspace] = await window.api.getAllWorkspaces()
  const list = () =>
    window.queryClient.fetchInfiniteQuery({
      queryKey: conversationQueryKeys.sidebar('mina', workspace!.id),
      queryFn: () => window.api.getConversationsForSidebar(workspace!.id, { page: 1, limit: 30 }),
      initialPageParam: 1,
    })
  await list()
  await service.playMishap({ operation: 'createMessageAskingAI', loseResponse: true })
  window.connection.disconnect()
  const { localMessageId } = window.ask('Hello')
  const operation = () => window.sends.lifecycle.get(localMessageId)!
  await until(() => operation().status === 'FAILED')

  await list()
  await until(() => operation().status === 'ACKNOWLEDGED')
  expect(await stored(operation().canonicalConversationId!)).toMatchObject([{ content: 'Hello' }, {}])
})

test('a question that arrived while the line was down shows once, and the same text can be asked again', async () => {
  const { open, service } = await start()
  const window = open()
  const id = await ask(window, 'Hello')
  await watchAnswer(window, id)
  await service.playMishap({ operation: 'createMessageAskingAI', loseResponse: true })
  window.connection.disconnect()
  const { localMessageId } = window.ask('Hello', id)
  await until(() => window.sends.lifecycle.get(localMessageId)?.status === 'FAILED')
  expect(window.transcript(id)).toMatchObject([{}, {}, { sendFailure: { kind: 'unknown' } }])

  window.connection.connect()
  await until(() => window.transcript(id).length === 4 && answerCount(window, id) === 2)
  expect(window.transcript(id)[2]).toMatchObject({ localMessageId, status: 'COMPLETED' })

  await service.playMishap({ operation: 'createMessageAskingAI', refuse: { status: 500, code: 'BROKEN' } })
  const again = window.ask('Hello', id)
  await until(() => window.sends.lifecycle.get(again.localMessageId)?.status === 'FAILED')
  expect(window.transcript(id)).toHaveLength(5)
})

test('a stopped answer keeps what it has said', async () => {
  const { open } = await start()
  const window = open()
  const id = await ask(window, 'demo:slow')
  await until(() => window.status(id) === 'streaming' && answerIn(window, id)?.content)
  await window.api.stopStream(id)
  await until(() => answerIn(window, id)?.status === 'CANCELLED' && window.status(id) === 'idle')
  expect(answerIn(window, id)?.content).not.toBe('')
})

test('old events that come again, in any order, change nothing', async () => {
  const { open, stored } = await start()
  const window = open()
  const heard: [string, unknown][] = []
  window.connection.socket.onAny((...event: [string, unknown]) => heard.push(event))
  const id = await ask(window, 'Hello')
  await watchAnswer(window, id)
  const note = { conversationId: id, content: 'Note', trackingId: 'note' }
  const { userMessage } = await window.api.createMessage(note)
  await until(() => window.transcript(id).length === 3)
  await window.api.deleteMessage(userMessage.id)
  await until(() => window.transcript(id).length === 2)

  for (const event of heard.filter(([name]) => name !== 'handshake').toReversed())
    (window.connection.socket as unknown as { emitEvent: (event: [string, unknown]) => void }).emitEvent(
      event,
    )
  expect(window.status(id)).toBe('idle')
  const ids = (messages: { id: string }[]) => messages.map((message) => message.id)
  expect(ids(window.transcript(id))).toEqual(ids(await stored(id)))
})
