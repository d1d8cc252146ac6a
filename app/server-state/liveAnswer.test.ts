import { expect, test, vi } from 'vitest'
import { startTestService } from '../../service/testing/startTestService'
import { openWindow } from './testing/openWindow'

const soon = { timeout: 10_000, interval: 5 }

async function start() {
  const service = await startTestService()
  const [workspace] = await service.as('mina').getAllWorkspaces()
  const open = () => openWindow(service, 'mina', workspace!.id)
  const stored = async (conversationId: string) =>
    (await service.as('mina').getMessages(workspace!.id, conversationId, { limit: 30 })).messages
  return { service, open, stored }
}

test('a question shows at once, its answer streams, and the stored history takes over', async () => {
  const { open, stored } = await start()
  const window = open()
  await vi.waitUntil(() => window.connection.status.value === 'connected', soon)
  const { localMessageId, conversationId } = window.ask('Why is the sky blue?')
  expect(window.transcript(conversationId)).toMatchObject([{ id: localMessageId, status: 'PENDING' }])

  const id = await vi.waitUntil(
    () => window.sends.lifecycle.get(localMessageId)?.canonicalConversationId,
    soon,
  )
  window.show(id)
  const texts: string[] = []
  await vi.waitUntil(() => {
    const [question, answer] = window.transcript(id)
    expect(question).toMatchObject({ localMessageId, content: 'Why is the sky blue?' })
    if (answer) texts.push(answer.content)
    return answer?.status === 'COMPLETED'
  }, soon)
  await vi.waitUntil(() => window.status(id) === 'idle', soon)
  const final = (await stored(id))[1]!.content
  expect(texts.length).toBeGreaterThan(5)
  for (const text of texts) expect(final.startsWith(text)).toBe(true)
  expect(window.transcript(id).map(({ content }) => content)).toEqual(['Why is the sky blue?', final])
})
