import { ClientError } from '@api/ClientError'
import type { OmbrixClient } from '@api/client'
import { onlineManager, QueryClient } from '@tanstack/vue-query'
import { expect, onTestFinished, test } from 'vitest'
import { createPersistence } from '../cache/persistence'
import { snapshot } from '../testing/records'
import { runSendAttempt } from './runSendAttempt'
import { attemptOf, type SendAttempt } from './sendLifecycle'
import { createMessageSendState } from './sendState'

test('a message that waits for the connection is sent once, and never for the next person', async () => {
  onlineManager.setOnline(false)
  onTestFinished(() => onlineManager.setOnline(true))
  const sent: string[] = []
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const services = {
    api: {
      createMessageAskingAI({ trackingId }) {
        sent.push(trackingId)
        return new Promise(() => {})
      },
    } as Partial<OmbrixClient> as OmbrixClient,
    queryClient: new QueryClient(),
    persistence: createPersistence(undefined),
    sends,
  }
  services.queryClient.mount()
  const operation = sends.lifecycle.begin(snapshot())
  void runSendAttempt(services, attemptOf(operation))
  sends.lifecycle.recordFailure(operation.currentTrackingId, { kind: 'rejected' })
  const again = sends.lifecycle.requestRetry(operation.localMessageId) as SendAttempt
  void runSendAttempt(services, again)

  onlineManager.setOnline(true)
  await expect.poll(() => sent).toEqual([again.trackingId])

  onlineManager.setOnline(false)
  void runSendAttempt(services, attemptOf(sends.lifecycle.begin(snapshot())))
  sends.setOwner('omid')
  const own = sends.lifecycle.begin(snapshot())
  void runSendAttempt(services, attemptOf(own))
  onlineManager.setOnline(true)
  await expect.poll(() => sent).toEqual([again.trackingId, own.currentTrackingId])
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
    persistence: createPersistence(undefined),
    sends,
  }
  const operation = sends.lifecycle.begin(snapshot({ conversationId: null, brainId: 'garden' }))
  await runSendAttempt(services, attemptOf(operation))
  expect(sends.lifecycle.requestRetry(operation.localMessageId)).toMatchObject({
    kind: 'attempt',
    snapshot: { content: operation.snapshot.content, brainId: null },
  })
})
