import type { OmbrixClient } from '@api/client'
import type { Message } from '@api/records'
import { expect, test } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { answer, minute, question } from '../testing/records'
import { startSignedInApp, use } from '../testing/signedInApp'
import { flattenMessagePages } from './historyPages'
import { mergeMessagesInCache, refetchConversationHistory } from './messageHistoryWriters'
import { useMessageHistoryQuery } from './useMessageHistoryQuery'

test('of a long history only the newest page is read again, and an event during that stays', async () => {
  const { queryClient } = startSignedInApp()
  const message = (at: number) => question({ id: `${at}`, createdAt: minute(at) })
  const stored = Array.from({ length: 9 }, (_, at) => message(at))
  const read: (string | undefined)[] = []
  let event: Message | undefined
  provideService('$api', {
    async getMessages(_, __, { cursor }) {
      read.push(cursor)
      if (event)
        mergeMessagesInCache(queryClient, 'sara', { conversationId: 'conversation', messages: [event] })
      const end = Number(cursor ?? stored.length)
      return { messages: stored.slice(end - 3, end), nextCursor: end > 3 ? `${end - 3}` : null }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const history = use(() => useMessageHistoryQuery('workspace', 'conversation', 'IDLE'))
  await expect.poll(() => history.data.value).toBeDefined()
  while (history.hasNextPage.value) await history.fetchNextPage()

  stored.push(message(9))
  event = message(10)
  expect(await refetchConversationHistory(queryClient, 'sara', 'conversation')).toBe(true)
  expect(read).toEqual([undefined, '6', '3', undefined])
  expect(flattenMessagePages(history.data.value)).toEqual([...stored, event])
})

test('an answer that ends behind a page of newer messages is read again too', async () => {
  const { queryClient } = startSignedInApp()
  const message = (at: number) => question({ id: `${at}`, createdAt: minute(at) })
  const stored = [
    answer({ id: '0', status: 'PENDING', createdAt: minute(0) }),
    ...[1, 2, 3, 4, 5].map(message),
  ]
  provideService('$api', {
    async getMessages(_, __, { cursor }) {
      const end = Number(cursor ?? stored.length)
      return { messages: stored.slice(Math.max(0, end - 3), end), nextCursor: end > 3 ? `${end - 3}` : null }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const history = use(() => useMessageHistoryQuery('workspace', 'conversation', 'IDLE'))
  await expect.poll(() => history.data.value).toBeDefined()
  await history.fetchNextPage()
  const status = () => flattenMessagePages(history.data.value)[0]?.status

  stored[0] = { ...stored[0]!, status: 'COMPLETED' }
  expect(await refetchConversationHistory(queryClient, 'sara', 'conversation')).toBe(true)
  expect(status()).toBe('COMPLETED')
})

test('after missed events every loaded page is read again: nothing deleted stays, and no gap', async () => {
  const { queryClient } = startSignedInApp()
  const message = (at: number) => question({ id: `${at}`, createdAt: minute(at) })
  let stored = Array.from({ length: 9 }, (_, at) => message(at))
  provideService('$api', {
    async getMessages(_, __, { cursor }) {
      const end = Number(cursor ?? stored.length)
      return { messages: stored.slice(Math.max(0, end - 3), end), nextCursor: end > 3 ? `${end - 3}` : null }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const history = use(() => useMessageHistoryQuery('workspace', 'conversation', 'IDLE'))
  await expect.poll(() => history.data.value).toBeDefined()
  while (history.hasNextPage.value) await history.fetchNextPage()

  stored = [...stored.filter(({ id }) => id !== '1'), ...[9, 10, 11, 12, 13].map(message)]
  mergeMessagesInCache(queryClient, 'sara', { conversationId: 'conversation', messages: [message(13)] })
  await queryClient.invalidateQueries()
  expect(flattenMessagePages(history.data.value)).toEqual(stored)
})
