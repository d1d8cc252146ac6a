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
