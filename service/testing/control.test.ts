import { expect, it } from 'vitest'
import { startTestService } from './startTestService'

it('plays trouble on the next call only, and only in tests', async () => {
  const { as, origin, listen, playMishap } = await startTestService({ testing: true })
  const mina = as('mina')

  await playMishap({ operation: 'getAllWorkspaces', refuse: { status: 503, code: 'DOWN' } })
  await expect(mina.getAllWorkspaces()).rejects.toMatchObject({ status: 503, message: 'DOWN' })
  const [workspace] = await mina.getAllWorkspaces()

  await playMishap({ operation: 'createWorkspace', loseResponse: true, times: 2 })
  await expect(mina.createWorkspace({ workspaceName: 'Lost' })).rejects.toMatchObject({ kind: 'network' })
  expect((await mina.getAllWorkspaces()).map(({ name }) => name)).toEqual(['mina', 'Lost'])

  await playMishap({ operation: 'createMessageAskingAI', respondLate: true })
  const question = { workspaceId: workspace!.id, conversationId: null, folderId: null, askFrom: 'AUTO' }
  const sent = await mina.createMessageAskingAI({ ...question, trackingId: 't', content: 'hello' })
  expect((await mina.getSingleConversation(sent.conversation.id)).status).toBe('IDLE')

  const window = await listen('mina')
  await fetch(`${origin}/testing/cut-sockets`, { method: 'POST', body: '{"email":"mina@example.org"}' })
  await expect.poll(() => window.socket.connected).toBe(false)

  const size = { uid: 'sara', conversations: 40, messages: 50 }
  const filled = await (
    await fetch(`${origin}/testing/fill`, { method: 'POST', body: JSON.stringify(size) })
  ).json()
  const { messages } = await as('sara').getMessages(filled.workspaceId, filled.conversationId, { limit: 30 })
  expect(messages.at(-1)).toMatchObject({ content: expect.stringContaining('Message 50') })

  const ordinary = await startTestService()
  expect((await ordinary.playMishap({ operation: 'getAllWorkspaces' })).status).toBe(404)
})
