import { ClientError } from '@api/ClientError'
import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import { onlineManager, QueryClient } from '@tanstack/vue-query'
import { expect, onTestFinished, test, vi } from 'vitest'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { conversation, snapshot } from '../testing/records'
import { soon } from '../testing/signedInApp'
import { resendWhenIdle } from './resendWhenIdle'
import { runSendAttempt } from './runSendAttempt'
import { createMessageSendState } from './sendState'

test('a message sent offline fails at once, and goes again without a question', async () => {
  vi.stubGlobal('navigator', { onLine: false })
  onTestFinished(() => void vi.unstubAllGlobals())
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const services = {
    api: {
      createMessageAskingAI: () => Promise.reject(new ClientError('network', 'network')),
    } as Partial<OmbrixClient> as OmbrixClient,
    queryClient: new QueryClient(),
    sends,
  }
  onlineManager.setOnline(false)
  onTestFinished(() => onlineManager.setOnline(true))
  const operation = sends.lifecycle.begin(snapshot())
  await runSendAttempt(services, operation)
  expect(sends.lifecycle.get(operation.localMessageId)?.failure?.code).toBe('network')
  expect(sends.lifecycle.requestRetry(operation.localMessageId)).toBeDefined()
})

test('a question whose Brain was deleted meanwhile can be sent again, without the Brain', async () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const services = {
    api: {
      createMessageAskingAI: () =>
        Promise.reject(new ClientError('http', 'BRAIN_NOT_FOUND', { status: 404 })),
    } as Partial<OmbrixClient> as OmbrixClient,
    queryClient: new QueryClient(),
    sends,
  }
  const operation = sends.lifecycle.begin(snapshot({ conversationId: null, brainId: 'garden' }))
  await runSendAttempt(services, operation)
  expect(sends.lifecycle.requestRetry(operation.localMessageId)).toMatchObject({
    snapshot: { content: operation.snapshot.content, brainId: null },
  })
})

test('questions that came second go one at a time, each when the conversation is idle', async () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const asked: string[] = []
  const createMessageAskingAI: OmbrixClient['createMessageAskingAI'] = ({ content }) => {
    asked.push(content)
    return new Promise(() => {})
  }
  const api = { createMessageAskingAI } as Partial<OmbrixClient> as OmbrixClient
  const queryClient = new QueryClient()
  const show = (status: Conversation['status']) =>
    queryClient.setQueryData(conversationQueryKeys.detail('sara', 'conversation'), conversation({ status }))
  show('STREAMING')
  resendWhenIdle({ api, queryClient, sends })
  for (const content of ['first', 'second']) {
    const { currentTrackingId } = sends.lifecycle.begin(snapshot({ content }))
    sends.lifecycle.recordFailure(currentTrackingId, { kind: 'rejected', code: 'conversation-busy' })
  }
  await soon()
  expect(asked).toEqual([])
  show('IDLE')
  await vi.waitFor(() => expect(asked).toEqual(['first']))
  show('IDLE')
  await soon()
  expect(asked).toEqual(['first'])
})

test('a question that came second, but may have arrived before, waits for its writer', () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const queryClient = new QueryClient()
  resendWhenIdle({ api: {} as OmbrixClient, queryClient, sends })
  const { currentTrackingId, localMessageId } = sends.lifecycle.begin(snapshot())
  sends.lifecycle.recordFailure(currentTrackingId, { kind: 'unknown' })
  sends.lifecycle.requestRetry(localMessageId)
  sends.lifecycle.confirmRetry(localMessageId)
  const again = sends.lifecycle.get(localMessageId)!.currentTrackingId
  sends.lifecycle.recordFailure(again, { kind: 'rejected', code: 'conversation-busy' })
  queryClient.setQueryData(conversationQueryKeys.detail('sara', 'conversation'), conversation())
  expect(sends.lifecycle.get(localMessageId)).toMatchObject({
    status: 'FAILED',
    retryConfirmationOpen: false,
  })
})

test('a laboratory’s question that came second waits for its writer', async () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const askCouncil = vi.fn()
  const api = { askCouncil } as Partial<OmbrixClient> as OmbrixClient
  const queryClient = new QueryClient()
  resendWhenIdle({ api, queryClient, sends })
  const question = snapshot({ workspaceId: 'council', laboratory: { preset: 'debate' } })
  const { currentTrackingId, localMessageId } = sends.lifecycle.begin(question)
  sends.lifecycle.recordFailure(currentTrackingId, { kind: 'rejected', code: 'conversation-busy' })
  queryClient.setQueryData(conversationQueryKeys.detail('sara', 'conversation'), conversation())
  await soon()
  expect(askCouncil).not.toHaveBeenCalled()
  expect(sends.lifecycle.requestRetry(localMessageId)).toBeDefined()
})

test('a refusal as busy whose event is missing is followed by a read, not by more attempts', async () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  let status: Conversation['status'] = 'IDLE'
  const createMessageAskingAI = vi.fn(() =>
    Promise.reject(new ClientError('http', 'CONVERSATION_IS_BUSY', { status: 409 })),
  )
  const api = { createMessageAskingAI } as Partial<OmbrixClient> as OmbrixClient
  const queryClient = new QueryClient()
  const queryKey = conversationQueryKeys.detail('sara', 'conversation')
  await queryClient.fetchQuery({ queryKey, queryFn: async () => conversation({ status }) })
  const services = { api, queryClient, sends }
  resendWhenIdle(services)
  status = 'STREAMING'
  await runSendAttempt(services, sends.lifecycle.begin(snapshot()))
  await soon()
  expect(createMessageAskingAI).toHaveBeenCalledTimes(1)
})
