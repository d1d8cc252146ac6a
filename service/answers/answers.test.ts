import { expect, it } from 'vitest'
import { startTestService } from '../testing/startTestService'

const question = (workspaceId: string, content: string, conversationId: string | null = null) => ({
  workspaceId,
  conversationId,
  folderId: null,
  content,
  askFrom: 'AUTO',
  trackingId: `tracking-${content}`,
})

it('streams an answer to a new conversation and stores what streamed', async () => {
  const { as, listen } = await startTestService()
  const mina = as('mina')
  const window = await listen('mina')
  const [workspace] = await mina.getAllWorkspaces()

  const sent = await mina.createMessageAskingAI(question(workspace!.id, 'سلام، حالت چطور است؟'))
  expect(sent.assistantMessage).toMatchObject({ status: 'PENDING', replyTo: sent.userMessage.id })
  const conversationId = sent.conversation.id

  const { buffer } = await window.until('conversation:stream_ended')
  await window.until('conversation:status_changed', (event) => event.status === 'IDLE')
  const { messages } = await mina.getMessages(workspace!.id, conversationId, { limit: 30 })
  const streamed = buffer.map((part) => (part.type === 'text-delta' ? part.text : '')).join('')
  expect(messages[1]).toMatchObject({ status: 'COMPLETED', content: streamed })
  expect(streamed).toContain('سلام، حالت چطور است؟')

  const names = window.events
    .map((event) => event.name)
    .filter((name) => name !== 'conversation:stream_chunk')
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
  const list = await mina.getConversationsForSidebar(workspace!.id, { page: 1, limit: 30 })
  expect(list.conversations).toMatchObject([
    { id: conversationId, title: 'سلام، حالت چطور است؟', status: 'IDLE' },
  ])
})
