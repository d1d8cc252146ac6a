import { expect, it } from 'vitest'
import { startTestService } from '../testing/startTestService'

async function start() {
  const service = await startTestService()
  const mina = service.as('mina')
  const [workspace] = await mina.getAllWorkspaces()
  const workspaceId = workspace!.id
  const window = await service.listen('mina')
  const { conversation, assistantMessage } = await mina.createMessageAskingAI({
    workspaceId,
    conversationId: null,
    folderId: null,
    askFrom: 'alder-4',
    trackingId: 'first',
    content: 'نان چاودار',
  })
  await window.until('conversation:stream_ended')
  await mina.createMessage({ conversationId: conversation.id, content: 'a comment', trackingId: 'second' })
  return {
    ...service,
    mina,
    workspaceId,
    window,
    conversationId: conversation.id,
    answerId: assistantMessage!.id,
  }
}

it('copies a conversation by branch, and by a share that has no comments and no later messages', async () => {
  const { mina, as, workspaceId, conversationId, answerId } = await start()
  const texts = async (client: typeof mina, workspace: string, id: string) =>
    (await client.getMessages(workspace, id, { limit: 30 })).messages.map(({ content }) =>
      content.slice(0, 10),
    )

  const branch = await mina.branchConversation({ workspaceId, conversationId, assistantMessageId: answerId })
  const original = await texts(mina, workspaceId, conversationId)
  expect(original).toHaveLength(3)
  expect(await texts(mina, workspaceId, branch.id)).toEqual(original.slice(0, 2))

  const { shareId } = await mina.createConversationShare(conversationId)
  const ask = { workspaceId, conversationId, folderId: null, askFrom: 'alder-4' }
  await mina.createMessageAskingAI({ ...ask, content: 'later', trackingId: 'third' })
  expect((await as('a visitor').getConversationShare(shareId)).messages).toHaveLength(2)
  const omid = as('omid')
  const [own] = await omid.getAllWorkspaces()
  const fork = await omid.forkConversationShare(shareId, { workspaceId: own!.id })
  expect(await texts(omid, own!.id, fork.id)).toEqual(original.slice(0, 2))
})

it('branches with the Brain, and with the summary if the branch holds all that it covers', async () => {
  const { store, mina, workspaceId, conversationId, answerId } = await start()
  const brain = await mina.create({ workspaceId, name: 'Bakery' })
  await mina.linkBrainToConversation(conversationId, { brainId: brain.id })
  const messages = (await mina.getMessages(workspaceId, conversationId, { limit: 30 })).messages
  const branchWhenCompactedUntil = async ({ id, createdAt }: (typeof messages)[number]) => {
    const history = { id: 'h', summary: 'All about tea', until: createdAt, untilMessageId: id }
    store.update('conversations', conversationId, { history: JSON.stringify(history) })
    return mina.branchConversation({ workspaceId, conversationId, assistantMessageId: answerId })
  }

  const branch = await branchWhenCompactedUntil(messages[0]!)
  const [copied] = (await mina.getMessages(workspaceId, branch.id, { limit: 30 })).messages
  expect(branch.history).toMatchObject({ summary: 'All about tea', untilMessageId: copied!.id })
  expect(await mina.getConversationBrain(branch.id)).toMatchObject({ brainId: brain.id })
  expect((await branchWhenCompactedUntil(messages[2]!)).history).toBeNull()
})

it('leaves comments out of links that were stored with them', async () => {
  const { store, as, conversationId } = await start()
  const comment = { role: 'USER', modelName: null, content: 'for us', contentParts: [], createdAt: '' }
  const question = { ...comment, modelName: 'AUTO', content: 'for all' }
  const messages = JSON.stringify([comment, question])
  store.insert('shares', { id: 'old', conversationId, ownerId: '', title: '', messages, createdAt: '' })
  expect((await as('a visitor').getConversationShare('old')).messages).toEqual([question])
})

it('asks a copied question again with the files of its first author, but only with those', async () => {
  const { mina, as, workspaceId, window } = await start()
  const upload = (name: string) =>
    mina.uploadAttachmentFile({ file: new File(['…'], name, { type: 'image/png' }) })
  const [plan, secret] = [await upload('plan.png'), await upload('secret.png')]
  const question = { folderId: null, askFrom: 'alder-4', content: 'What is this?', trackingId: 'plan' }
  const asked = { ...question, workspaceId, conversationId: null, attachments: [plan.id] }
  const { conversation } = await mina.createMessageAskingAI(asked)
  await window.until('conversation:status_changed', ({ status }) => status === 'IDLE')
  const { shareId } = await mina.createConversationShare(conversation.id)

  const omid = as('omid')
  const own = (await omid.getAllWorkspaces())[0]!.id
  const { id: conversationId } = await omid.forkConversationShare(shareId, { workspaceId: own })
  const { messages } = await omid.getMessages(own, conversationId, { limit: 30 })
  const again = { ...question, workspaceId: own, conversationId, userMessageId: messages[0]!.id }
  await expect(omid.regenerateMessage({ ...again, attachments: [secret.id] })).rejects.toMatchObject({
    code: 'ATTACHMENT_NOT_FOUND',
  })
  const { userMessage } = await omid.regenerateMessage({ ...again, attachments: [plan.id] })
  expect(userMessage.contentParts).toMatchObject([{ type: 'image', image: plan.url }])

  await mina.deleteAsset(plan.id)
  const last = { ...again, userMessageId: userMessage.id, attachments: [plan.id] }
  expect((await omid.regenerateMessage(last)).userMessage.contentParts).toEqual([])
})

it('asks again only in the workspace that the conversation is in', async () => {
  const { mina, conversationId, workspaceId } = await start()
  const other = await mina.createWorkspace({ workspaceName: 'Another' })
  const { messages } = await mina.getMessages(workspaceId, conversationId, { limit: 30 })
  const question = { conversationId, userMessageId: messages[0]!.id, askFrom: 'alder-4', content: 'again' }
  await expect(
    mina.regenerateMessage({ ...question, workspaceId: other.id, trackingId: 'again' }),
  ).rejects.toMatchObject({ code: 'CONVERSATION_NOT_FOUND' })
  expect((await mina.getMessages(workspaceId, conversationId, { limit: 30 })).messages).toHaveLength(3)
})

it('pages through a history from the newest message to the oldest', async () => {
  const { mina, workspaceId, conversationId } = await start()
  for (let index = 0; index < 4; index++) {
    await mina.createMessage({ conversationId, content: `comment ${index}`, trackingId: `${index}` })
  }
  const seen: string[] = []
  let cursor: string | undefined
  do {
    const page = await mina.getMessages(workspaceId, conversationId, { cursor, limit: 3 })
    seen.unshift(...page.messages.map(({ content }) => content.slice(0, 10)))
    cursor = page.nextCursor ?? undefined
  } while (cursor)
  expect(seen).toHaveLength(7)
  expect(seen.slice(2)).toEqual(['a comment', 'comment 0', 'comment 1', 'comment 2', 'comment 3'])
})

it('finds, files, pins and exports a conversation', async () => {
  const { mina, workspaceId, conversationId, window } = await start()
  for (const [keyword, content] of [
    ['چاودار', /چاودار/],
    ['چ\u0640اودار', /چاودار/],
    ['COMMENT', /^a comment$/],
    ['comment a', /^a comment$/],
  ] as const) {
    expect(await mina.searchConversations(workspaceId, { keyword })).toMatchObject([
      { id: conversationId, lastMessage: { content: expect.stringMatching(content) } },
    ])
  }
  expect(await mina.searchConversations(workspaceId, { keyword: '%' })).toEqual([])

  const folder = await mina.createFolder({
    workspaceId,
    name: 'Bread',
    iconName: 'icon-[solar--folder-bold]',
    iconColor: '#F97316',
  })
  await mina.moveConversationToFolder({ conversationId, folderId: folder.id })
  await mina.prioritizeConversation(conversationId)
  const inFolder = await mina.getConversationsInFolder(folder.id, { page: 1, limit: 30 })
  expect(inFolder).toMatchObject({ totalPages: 1, conversations: [{ id: conversationId, isPinned: true }] })
  const atRoot = await mina.getConversationsForSidebar(workspaceId, { page: 1, limit: 30 })
  expect(atRoot.conversations).toEqual([])

  const exported = async (format: 'markdown' | 'html' | 'json' | 'csv' | 'pdf') =>
    (await mina.exportConversation({ conversationId, format })).text()
  expect(await exported('markdown')).toContain('# نان چاودار')
  expect(await exported('html')).toContain('<h1 dir="rtl">نان چاودار</h1>')
  expect(JSON.parse(await exported('json'))).toMatchObject({
    title: 'نان چاودار',
    messages: [{ author: 'mina' }, { role: 'ASSISTANT' }],
  })
  expect(await exported('csv')).toContain('"USER","mina","نان چاودار"')
  expect(await exported('pdf')).toMatch(/^%PDF-/)

  await mina.deleteFolder(folder.id)
  expect(await window.until('conversation:removed')).toEqual({ conversationId })
  await expect(mina.getSingleConversation(conversationId)).rejects.toMatchObject({ status: 404 })
})

it('says nothing of deleted messages any more, neither in lists nor in the compaction', async () => {
  const { mina, workspaceId, window, conversationId } = await start()
  const ask = { workspaceId, conversationId, folderId: null, askFrom: 'alder-4' }
  window.forget()
  await mina.createMessageAskingAI({ ...ask, content: 'demo:compact', trackingId: 'third' })
  await window.until('conversation:status_changed', ({ status }) => status === 'IDLE')
  const latest = await mina.createMessage({ conversationId, content: 'the latest', trackingId: 'fourth' })
  await mina.deleteMessage(latest.userMessage.id)
  const { lastMessage, history } = await mina.getSingleConversation(conversationId)
  expect(lastMessage?.role).toBe('ASSISTANT')
  expect(history).not.toBeNull()

  const { messages } = await mina.getMessages(workspaceId, conversationId, { limit: 30 })
  await mina.deleteMessage(messages[0]!.id)
  expect((await mina.getSingleConversation(conversationId)).history).toBeNull()
})
