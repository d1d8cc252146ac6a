import { QueryClient } from '@tanstack/vue-query'
import { expect, test } from 'vitest'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { minute, question, snapshot } from '../testing/records'
import { soon } from '../testing/signedInApp'
import { confirmStoredMessages } from './confirmStoredMessages'
import { createMessageSendState } from './sendState'

test('of two equal messages without a response, one stored copy confirms only one', async () => {
  const sends = createMessageSendState()
  sends.setOwner('sara')
  const queryClient = new QueryClient()
  confirmStoredMessages(queryClient, sends)
  for (let count = 0; count < 2; count++) {
    const { currentTrackingId } = sends.lifecycle.begin(snapshot({ after: minute(0) }))
    sends.lifecycle.recordFailure(currentTrackingId, { kind: 'unknown' })
  }
  queryClient.setQueryData(messageQueryKeys.history('sara', 'workspace', 'conversation'), {
    pages: [{ messages: [question({ createdAt: minute(1) })], nextCursor: null }],
    pageParams: [null],
  })
  await soon()
  expect(sends.lifecycle.list().map(({ status }) => status)).toEqual(['ACKNOWLEDGED', 'FAILED'])
})
