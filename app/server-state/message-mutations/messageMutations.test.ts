import { expect, test, vi } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { startTestService } from '../../../service/testing/startTestService'
import { useMessageSendState } from '../sending/useMessageSendState'
import { openWindow } from '../testing/openWindow'
import { startSignedInApp, use } from '../testing/signedInApp'
import { useDeleteMessageMutation, useRegenerateMessageMutation } from './messageMutations'

const until = <Value>(condition: () => Value) => vi.waitUntil(condition, { timeout: 10_000, interval: 5 })

/** Sara's window with one answered question. */
async function start() {
  const service = await startTestService({ testing: true })
  const [workspace] = await service.as('sara').getAllWorkspaces()
  const workspaceId = workspace!.id
  startSignedInApp()
  const window = openWindow(service, 'sara', workspaceId, useMessageSendState())
  provideService('$queryClient', window.queryClient)
  provideService('$api', window.api)
  await until(() => window.connection.status.value === 'connected')
  const { localMessageId } = window.ask('Why is the sky blue?')
  const conversationId = (await until(
    () => window.sends.lifecycle.get(localMessageId)?.canonicalConversationId,
  ))!
  window.show(conversationId)
  const isQuiet = () =>
    window.transcript(conversationId).at(-1)?.status === 'COMPLETED' &&
    window.status(conversationId) === 'idle'
  await until(isQuiet)
  return {
    window,
    conversationId,
    workspaceId,
    isQuiet,
    shown: () => window.transcript(conversationId),
    stored: async () => (await window.api.getMessages(workspaceId, conversationId, { limit: 30 })).messages,
    refuse: (operation: string) =>
      service.playMishap({ operation, refuse: { status: 422, code: 'QUESTION_REJECTED' } }),
  }
}

test('an edited question is asked again in its place, and comes back when it is refused', async () => {
  const { window, conversationId, workspaceId, isQuiet, shown, stored, refuse } = await start()
  const regenerate = use(useRegenerateMessageMutation)
  const before = shown()
  const request = () => ({
    workspaceId,
    conversationId,
    content: 'And at night?',
    askFrom: 'AUTO_ECO',
    trackingId: crypto.randomUUID(),
    userMessageId: shown()[0]!.id,
  })
  const replaced = [{ content: 'And at night?' }, { content: '', status: 'PENDING', modelName: 'AUTO_ECO' }]

  await refuse('regenerateMessage')
  const refused = regenerate.mutateAsync(request())
  await until(() => shown()[1]?.status === 'PENDING')
  expect(shown()).toMatchObject(replaced)
  await expect(refused).rejects.toThrow()
  expect(shown().map(({ id, content }) => [id, content])).toEqual(
    before.map(({ id, content }) => [id, content]),
  )

  const key = before[0]!.localMessageId
  const accepted = regenerate.mutateAsync(request())
  await until(() => shown()[1]?.status === 'PENDING')
  expect(shown()).toMatchObject([{ ...replaced[0], localMessageId: key }, replaced[1]])
  await accepted
  await until(isQuiet)
  const messages = await stored()
  expect(shown().map(({ id, content }) => [id, content])).toEqual(
    messages.map(({ id, content }) => [id, content]),
  )
  expect(shown()).toMatchObject([{ content: 'And at night?', localMessageId: key }, { status: 'COMPLETED' }])
  expect(window.status(conversationId)).toBe('idle')
})

test('asking again deletes no message that has come unseen', async () => {
  const { window, conversationId, workspaceId, shown, stored } = await start()
  window.connection.disconnect()
  await until(() => window.connection.status.value === 'disconnected')
  await window.api.createMessage({ conversationId, content: 'Unseen', trackingId: 'unseen' })
  const regenerate = use(useRegenerateMessageMutation)
  const question = shown()[0]!
  const again = {
    workspaceId,
    conversationId,
    content: question.content,
    askFrom: 'AUTO',
    userMessageId: question.id,
  }
  await expect(regenerate.mutateAsync({ ...again, trackingId: 'first' })).rejects.toThrow()
  await until(() => shown().length === 3)
  expect(await stored()).toHaveLength(3)
  await regenerate.mutateAsync({ ...again, trackingId: 'second' })
  expect(await stored()).toHaveLength(2)
})

test('a deleted comment goes at once, and comes back when the service refuses', async () => {
  const { window, conversationId, shown, stored, refuse } = await start()
  const { userMessage } = await window.api.createMessage({
    conversationId,
    content: 'Note',
    trackingId: 'note',
  })
  await until(() => shown().length === 3)
  const remove = use(useDeleteMessageMutation)
  await refuse('deleteMessage')
  const refused = remove.mutateAsync({ conversationId, messageId: userMessage.id })
  await until(() => shown().length === 2)
  await expect(refused).rejects.toThrow()
  expect(shown().at(-1)).toMatchObject({ content: 'Note' })
  await remove.mutateAsync({ conversationId, messageId: userMessage.id })
  expect(shown()).toHaveLength(2)
  expect(await stored()).toHaveLength(2)
})
