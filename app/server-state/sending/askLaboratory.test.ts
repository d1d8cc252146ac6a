import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import { afterEach, expect, test, vi } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { resolveAdoptedConversationId } from '../conversations/conversationIds'
import { council } from '../laboratory/council'
import { conversation, minute, question, snapshot } from '../testing/records'
import { startSignedInApp, use } from '../testing/signedInApp'
import { adoptArrivedConversations } from './adoptArrivedConversations'
import { runSendAttempt } from './runSendAttempt'
import { createMessageSendState } from './sendState'

afterEach(() => vi.useRealTimers())

test('a first question opens its conversation also where no events get through', async () => {
  const { queryClient } = startSignedInApp()
  const stored: Conversation[] = [conversation({ id: 'earlier' })]
  const page = { totalPages: 1 }
  const calls = {
    askCouncil: vi.fn(async () => void stored.unshift(conversation({ id: 'created', createdAt: minute(3) }))),
    getCouncilConversations: async () => ({ ...page, conversations: [...stored] }),
    getCouncilConversationMessages: async (conversationId: string) => ({
      ...page,
      messages: [question({ conversationId, createdAt: minute(3) })],
    }),
  }
  const api = calls as Partial<OmbrixClient> as OmbrixClient
  provideService('$api', api)
  const { isSuccess } = use(council.useConversationsQuery)
  await vi.waitFor(() => expect(isSuccess.value).toBe(true))

  vi.useFakeTimers()
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const services = { api, queryClient, sends }
  adoptArrivedConversations(services)
  const laboratory = { preset: 'debate', useWebSearch: false }
  const operation = sends.lifecycle.begin(
    snapshot({ workspaceId: 'council', conversationId: null, after: minute(2), laboratory }),
  )
  await runSendAttempt(services, operation)
  const { currentTrackingId: trackingId } = operation
  expect(calls.askCouncil).toHaveBeenCalledWith({ trackingId, prompt: 'Why is the sky blue?', ...laboratory })
  expect(resolveAdoptedConversationId(operation.conversationId)).toBeNull()
  await vi.advanceTimersByTimeAsync(3_000)
  expect(resolveAdoptedConversationId(operation.conversationId)).toBe('created')
})
