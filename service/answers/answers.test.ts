import { expect, it, vi } from 'vitest'
import { startTestService } from '../testing/startTestService'

async function start(options?: Parameters<typeof startTestService>[0]) {
  const service = await startTestService(options)
  const mina = service.as('mina')
  const [workspace] = await mina.getAllWorkspaces()
  const workspaceId = workspace!.id
  const ask = (
    content: string,
    more: { conversationId?: string; brainId?: string; attachments?: string[] } = {},
  ) =>
    mina.createMessageAskingAI({
      workspaceId,
      conversationId: null,
      folderId: null,
      askFrom: 'AUTO',
      trackingId: crypto.randomUUID(),
      content,
      ...more,
    })
  const history = async (conversationId: string) =>
    (await mina.getMessages(workspaceId, conversationId, { limit: 30 })).messages
  return { ...service, mina, workspaceId, ask, history }
}

it('streams an answer to a new conversation and stores what streamed', async () => {
  const { mina, workspaceId, ask, history, listen } = await start()
  const window = await listen('mina')

  const sent = await ask('سلام، حالت چطور است؟')
  expect(sent.assistantMessage).toMatchObject({ status: 'PENDING', replyTo: sent.userMessage.id })

  const { buffer } = await window.until('conversation:stream_ended')
  await window.until('conversation:status_changed', (event) => event.status === 'IDLE')
  const streamed = buffer.map((part) => (part.type === 'text-delta' ? part.text : '')).join('')
  expect(streamed).toContain('سلام، حالت چطور است؟')
  expect((await history(sent.conversation.id))[1]).toMatchObject({ status: 'COMPLETED', content: streamed })

  const names = window.events.map(({ name }) => name).filter((name) => name !== 'conversation:stream_chunk')
  expect(names).toEqual([
    'handshake',
    'conversation:created',
    'conversation:message',
    'conversation:activity_updated',
    'conversation:status_changed',
    'conversation:message',
    'conversation:title_updated',
    'conversation:status_changed',
    'conversation:stream_ended',
    'conversation:activity_updated',
    'conversation:status_changed',
  ])
  const list = await mina.getConversationsForSidebar(workspaceId, { page: 1, limit: 30 })
  expect(list.conversations).toMatchObject([{ title: 'سلام، حالت چطور است؟', status: 'IDLE' }])
})

it('gives the text so far to whoever opens a conversation in mid-answer, and keeps it when stopped', async () => {
  const { mina, ask, history, listen } = await start()
  const window = await listen('mina')
  const { conversation } = await ask('demo:hang')
  await window.until('conversation:stream_chunk', ({ part }) => part.type === 'text-end')

  expect((await history(conversation.id))[1]).toMatchObject({
    status: 'PENDING',
    activeStreamBuffer: expect.arrayContaining([expect.objectContaining({ type: 'text-end' })]),
  })
  await expect(ask('again', { conversationId: conversation.id })).rejects.toMatchObject({ status: 409 })
  await mina.stopStream(conversation.id)
  const [, answer] = await history(conversation.id)
  expect(answer).toMatchObject({ status: 'CANCELLED', content: expect.stringContaining('until you stop it') })
  expect((await mina.getSingleConversation(conversation.id)).status).toBe('IDLE')

  await ask('demo:compact', { conversationId: conversation.id })
  await window.until('conversation:compaction_started')
  await mina.stopStream(conversation.id)
  expect(await window.until('conversation:compaction_finished')).toMatchObject({ outcome: 'failed' })
})

it('replaces a turn with new messages, or not at all if they cannot be stored', async () => {
  const { store, mina, workspaceId, ask, history, listen } = await start()
  const window = await listen('mina')
  const first = await ask('one')
  const conversationId = first.conversation.id
  await window.until('conversation:stream_ended')
  const request = { workspaceId, conversationId, askFrom: 'alder-4', trackingId: 'again', content: 'two' }
  const replace = () => mina.regenerateMessage({ ...request, userMessageId: first.userMessage.id })
  // The last of its writes fails, as on a full disk.
  store.run(`CREATE TRIGGER full BEFORE INSERT ON usages BEGIN SELECT RAISE(ABORT, 'full'); END`)
  await expect(replace()).rejects.toMatchObject({ status: 500 })
  expect(await history(conversationId)).toMatchObject([{ content: 'one' }, { status: 'COMPLETED' }])
  await expect(ask('in a new conversation')).rejects.toMatchObject({ status: 500 })
  expect(store.all('SELECT id FROM conversations')).toHaveLength(1)
  store.run('DROP TRIGGER full')
  expect(window.events.map(({ name }) => name)).not.toContain('conversation:messages_deleted')
  await replace()

  const { deletedMessageIds } = await window.until('conversation:messages_deleted')
  expect(deletedMessageIds).toEqual([first.userMessage.id, first.assistantMessage!.id])
  expect(await history(conversationId)).toMatchObject([{ content: 'two' }, { modelName: 'alder-4' }])
})

it('ends an answer once the disk has room for it', async () => {
  const { store, ask, history, listen } = await start()
  const window = await listen('mina')
  const { conversation } = await ask('one')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  store.run(`CREATE TRIGGER full BEFORE UPDATE ON messages BEGIN SELECT RAISE(ABORT, 'full'); END`)
  await vi.waitFor(() => expect(log).toHaveBeenCalled(), 10_000)
  store.run('DROP TRIGGER full')
  log.mockRestore()
  await window.until('conversation:status_changed', ({ status }) => status === 'IDLE')
  expect((await history(conversation.id))[1]).toMatchObject({ status: 'COMPLETED' })
})

it('marks answers that a crash cut off as failed', async () => {
  const { folder, store, close, ask } = await start()
  const { conversation } = await ask('demo:hang')
  const left = store.all<{ status: string }>('SELECT status FROM messages')
  expect(left.map(({ status }) => status)).toEqual(['COMPLETED', 'PENDING'])
  // Closing stops answers properly, a crash would not.
  await close()
  const crashed = await startTestService({ folder })
  crashed.store.run(`UPDATE messages SET status = 'PENDING' WHERE role = 'ASSISTANT'`)
  crashed.store.run(`UPDATE conversations SET status = 'STREAMING'`)
  await crashed.close()

  const { as, store: reopened } = await startTestService({ folder })
  expect(reopened.all('SELECT status FROM messages WHERE role = ?', 'ASSISTANT')).toMatchObject([
    { status: 'FAILED' },
  ])
  expect((await as('mina').getSingleConversation(conversation.id)).status).toBe('IDLE')
})

it('refuses a question before it stores anything', async () => {
  const { mina, workspaceId, ask } = await start()
  await expect(ask('demo:reject')).rejects.toMatchObject({ status: 422, code: 'QUESTION_REJECTED' })
  await expect(ask('x'.repeat(20_481))).rejects.toMatchObject({ status: 422, code: 'MESSAGE_TOO_LONG' })
  await expect(ask('hi', { attachments: ['nobody'] })).rejects.toMatchObject({ status: 422 })
  const { conversations } = await mina.getConversationsForSidebar(workspaceId, { page: 1, limit: 30 })
  expect(conversations).toEqual([])
})

it('plays every script', { timeout: 60_000 }, async () => {
  const { mina, workspaceId, ask, history, listen } = await start({ pace: 0.001 })
  const window = await listen('mina')
  const brain = await mina.create({ workspaceId, name: 'Notes' })
  const { conversation } = await ask('hello', { brainId: brain.id })
  const conversationId = conversation.id
  const idle = () => window.until('conversation:status_changed', (event) => event.status === 'IDLE')
  await idle()

  for (const [word, partType, status = 'COMPLETED'] of [
    ['think', 'reasoning-delta'],
    ['search', 'tool-result'],
    ['remember', 'tool-result'],
    ['recall', 'tool-result'],
    ['forget', 'tool-result'],
    ['react', 'tool-result'],
    ['code', 'text-delta'],
    ['math', 'text-delta'],
    ['diagram', 'text-delta'],
    ['image', 'image'],
    ['file', 'file'],
    ['long', 'text-delta'],
    ['toolfail', 'tool-error'],
    ['error', 'text-start', 'FAILED'],
    ['slow', 'text-delta'],
    ['compact', 'text-delta'],
  ]) {
    window.forget()
    await ask(`Meetings are on Tuesday demo:${word}`, { conversationId })
    await window.until('conversation:stream_chunk', ({ part }) => part.type === partType)
    await idle()
    expect((await history(conversationId)).at(-1)!.status, word).toBe(status)
    if (word === 'remember') {
      const { entryId } = await window.until('brain:entry_enriched')
      expect(await mina.getEntry(entryId)).toMatchObject({
        title: 'Meetings are on Tuesday',
        provenance: { conversationId },
      })
    }
  }
  const reactions = (await history(conversationId)).flatMap((message) => message.reactions ?? [])
  expect(reactions).toMatchObject([{ emoji: '🎉', reactorType: 'MODEL' }])
  expect((await mina.getBrain(brain.id)).entryCount).toBe(0)
  expect((await mina.getSingleConversation(conversationId)).history).toMatchObject({
    summary: expect.stringContaining('written in advance'),
  })
})

it('lets a council deliberate outside the workspaces', async () => {
  const { mina, workspaceId, listen } = await start({ pace: 0.001 })
  const window = await listen('mina')
  const other = await listen('omid')
  await expect(mina.getCouncil()).rejects.toMatchObject({ status: 404 })
  const { id } = await mina.initializeCouncil()
  const question = { preset: 'balanced-discussion', prompt: 'Tea or coffee?', useWebSearch: false }
  await mina.askCouncil({ ...question, trackingId: 'tracked' })

  const { conversation } = await window.until(
    'conversation:created',
    ({ trackingId }) => trackingId === 'tracked',
  )
  expect(conversation.parentId).toBe(id)
  await window.until('conversation:status_changed', (event) => event.status === 'IDLE')
  const { messages } = await mina.getCouncilConversationMessages(conversation.id, { page: 1, limit: 20 })
  expect(messages[1]!.contentParts.map((part) => part.type)).toEqual([
    ...Array(3).fill('council-response'),
    ...Array(3).fill('council-evaluation'),
    'council-ranking-summary',
    'text',
  ])
  expect(messages[1]!.content).toContain('Web search: off · Files: none')
  expect(other.events.map(({ name }) => name)).toEqual(['handshake'])
  const sidebar = await mina.getConversationsForSidebar(workspaceId, { page: 1, limit: 30 })
  expect(sidebar.conversations).toEqual([])
})

it('lets a research run fail halfway and keeps what it found', async () => {
  const { mina, listen } = await start({ pace: 0.001 })
  const window = await listen('mina')
  const setup = { researchModel: 'alder-4', synthesisModel: 'alder-4', depth: 1, breadth: 2 }
  await mina.askAgenticResearch({ ...setup, prompt: 'Tea demo:error', useWebSearch: true, trackingId: 'a' })

  const { conversationId } = await window.until('conversation:stream_error')
  const { messages } = await mina.getAgenticResearchConversationMessages(conversationId, {
    page: 1,
    limit: 20,
  })
  expect(messages[1]).toMatchObject({
    status: 'FAILED',
    contentParts: [{ type: 'agentic-research-run' }, { type: 'agentic-research-query', depth: 1, order: 1 }],
  })
})
