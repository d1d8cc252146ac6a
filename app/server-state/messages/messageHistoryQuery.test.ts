import { EventEmitter } from 'node:events'
import type { OmbrixClient } from '@api/client'
import type { Message } from '@api/records'
import { expect, test } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { bindChangedRecords } from '../event-handlers/bindChangedRecords'
import { answer, minute, question } from '../testing/records'
import { startSignedInApp, use } from '../testing/signedInApp'
import { flattenMessagePages } from './historyPages'
import { mergeMessagesInCache, refetchConversationHistory } from './messageHistoryWriters'
import { useMessageHistoryQuery } from './useMessageHistoryQuery'

const message = (at: number) => question({ id: `${at}`, createdAt: minute(at) })
const messages = (count: number) => Array.from({ length: count }, (_, at) => message(at))

/** An open conversation, of which the service sends three messages at a time. */
async function open(stored: Message[], onRead = (_cursor: string | undefined) => {}) {
  const { queryClient } = startSignedInApp()
  provideService('$api', {
    async getMessages(_, __, { cursor }) {
      onRead(cursor)
      const end = Number(cursor ?? stored.length)
      return { messages: stored.slice(Math.max(0, end - 3), end), nextCursor: end > 3 ? `${end - 3}` : null }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const history = use(() => useMessageHistoryQuery('workspace', 'conversation', 'IDLE'))
  await expect.poll(() => history.data.value).toBeDefined()
  while (history.hasNextPage.value) await history.fetchNextPage()
  return {
    queryClient,
    shown: () => flattenMessagePages(history.data.value),
    refetch: () => refetchConversationHistory(queryClient, 'sara', 'conversation'),
    receive: (event: Message) =>
      mergeMessagesInCache(queryClient, 'sara', { conversationId: 'conversation', messages: [event] }),
  }
}

test('of a long history only the newest page is read again, and an event during that stays', async () => {
  const stored = messages(9)
  const read: (string | undefined)[] = []
  const { refetch, receive, shown } = await open(stored, (cursor) => {
    read.push(cursor)
    if (stored.length > 9) receive(message(10))
  })
  stored.push(message(9))
  expect(await refetch()).toBe(true)
  expect(read).toEqual([undefined, '6', '3', undefined])
  expect(shown()).toEqual([...stored, message(10)])
})

test('an answer that ends behind a page of newer messages is read again too', async () => {
  const stored: Message[] = messages(6)
  stored[0] = answer({ id: '0', status: 'PENDING', createdAt: minute(0) })
  const { refetch, shown } = await open(stored)
  stored[0] = { ...stored[0], status: 'COMPLETED' }
  expect(await refetch()).toBe(true)
  expect(shown()[0]?.status).toBe('COMPLETED')
})

test('after missed events every loaded page is read again: nothing deleted stays, and no gap', async () => {
  const stored = messages(9)
  const { queryClient, receive, shown } = await open(stored)
  stored.splice(1, 1)
  stored.push(...[9, 10, 11, 12, 13].map(message))
  receive(message(13))
  await queryClient.invalidateQueries()
  expect(shown()).toEqual(stored)
})

test('messages of the same time keep their order, and none goes missing', async () => {
  const turn = (at: number) => [question({ id: `q${at}` }), answer({ id: `a${at}`, replyTo: `q${at}` })]
  const stored = [1, 2, 3, 4].flatMap(turn).map((each) => ({ ...each, createdAt: minute(0) }))
  const { refetch, receive, shown } = await open(stored)
  const [asked, answered] = turn(5).map((each) => ({ ...each, createdAt: minute(0) }))
  receive(answered!)
  receive(asked!)
  expect(shown()).toEqual([...stored, asked, answered])
  stored.push(asked!, answered!)
  expect(await refetch()).toBe(true)
  expect(shown()).toEqual(stored)
})

test('the first messages stay when a conversation outgrows its first page', async () => {
  const stored = messages(3)
  const { refetch, receive, shown } = await open(stored)
  stored.push(message(3))
  receive(message(3))
  expect(await refetch()).toBe(true)
  expect(shown()).toEqual(stored)
})

test('a long history is read again for a new member, not for new settings of the workspace', async () => {
  let reads = 0
  const { queryClient } = await open(messages(9), () => reads++)
  const source = new EventEmitter()
  bindChangedRecords({ source, queryClient })
  source.emit('workspace:updated')
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect(reads).toBe(3)
  source.emit('workspace:members_updated')
  await expect.poll(() => reads).toBe(6)
})
