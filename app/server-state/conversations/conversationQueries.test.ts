import type { OmbrixClient } from '@api/client'
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { provideService } from '@/foundation/runtime/services'
import { conversation } from '../testing/records'
import { mockApi, signIn, soon, startSignedInApp, use } from '../testing/signedInApp'
import { provisionalConversationId } from './conversationIds'
import { flattenConversationPages } from './conversationPages'
import {
  useConversationQuery,
  useConversationSearchQuery,
  useSidebarConversationsQuery,
} from './conversationQueries'
import { dropConversation } from './conversationRemoval'
import { listLiftedConversation } from './listRefresh'

test('a conversation that the service has not named yet is not asked for', async () => {
  startSignedInApp()
  const answers = mockApi('getSingleConversation')
  const id = ref(provisionalConversationId('tracking'))
  const { data } = use(() => useConversationQuery(id))
  await soon()
  expect(answers).toHaveLength(0)
  id.value = 'conversation'
  await soon()
  await answers[0]!.resolve(conversation())
  expect(data.value?.title).toBe('The sky')
})

test('a list is read page by page to its end', async () => {
  startSignedInApp()
  const pages: number[] = []
  provideService('$api', {
    async getConversationsForSidebar(_, { page }) {
      pages.push(page)
      return { conversations: [conversation({ id: `${page}` })], totalPages: 3 }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const list = use(() => useSidebarConversationsQuery('workspace'))
  await expect.poll(() => list.data.value).toBeDefined()
  while (list.hasNextPage.value) await list.fetchNextPage()
  expect(pages).toEqual([1, 2, 3])
  expect(flattenConversationPages(list.data.value)).toHaveLength(3)
})

test('a row that moves to an earlier page while both are read is not missed', async () => {
  const { queryClient } = startSignedInApp()
  const ids = ['a', 'b', 'c', 'd']
  let beforeSecondPage = () => {}
  provideService('$api', {
    async getConversationsForSidebar(_, { page }) {
      if (page === 2) beforeSecondPage()
      const conversations = ids.slice(page * 2 - 2, page * 2).map((id) => conversation({ id }))
      return { conversations, totalPages: 2 }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const list = use(() => useSidebarConversationsQuery('workspace'))
  await expect.poll(() => list.data.value).toBeDefined()
  await list.fetchNextPage()
  beforeSecondPage = () => {
    beforeSecondPage = () => {}
    void dropConversation(queryClient, 'sara', ids.shift()!)
  }
  await list.refetch()
  await expect.poll(() => flattenConversationPages(list.data.value).map(({ id }) => id)).toEqual(ids)
})

test.each([
  ['refetch', false],
  ['refetch after a lost connection', true],
])('a row that rises during a %s to a page that was read before is not missed', async (_, isStale) => {
  const { queryClient } = startSignedInApp()
  const ids = ['a', 'b', 'c', 'd']
  let beforeSecondPage = () => {}
  const api = {
    async getConversationsForSidebar(_, { page }) {
      if (page === 2) beforeSecondPage()
      const conversations = ids.slice(page * 2 - 2, page * 2).map((id) => conversation({ id }))
      return { conversations, totalPages: 2 }
    },
    getSingleConversation: async (id) => conversation({ id }),
  } as Partial<OmbrixClient> as OmbrixClient
  provideService('$api', api)
  const list = use(() => useSidebarConversationsQuery('workspace'))
  await expect.poll(() => list.data.value).toBeDefined()
  await list.fetchNextPage()
  beforeSecondPage = () => {
    ids.unshift(ids.pop()!)
    void listLiftedConversation({ api, queryClient }, 'sara', 'd')
  }
  await (isStale ? queryClient.invalidateQueries() : list.refetch())
  const shown = () => flattenConversationPages(list.data.value).map(({ id }) => id)
  await expect.poll(() => shown().sort()).toEqual(['a', 'b', 'c', 'd'])
})

test('a row that moves up while the first page is read is not missed', async () => {
  const { queryClient } = startSignedInApp()
  const ids = ['a', 'b', 'c', 'd']
  let answerFirst: (() => void) | undefined
  provideService('$api', {
    async getConversationsForSidebar(_, { page }) {
      const conversations = ids.slice(page * 2 - 2, page * 2).map((id) => conversation({ id }))
      if (!answerFirst) await new Promise<void>((resolve) => (answerFirst = resolve))
      return { conversations, totalPages: 2 }
    },
  } as Partial<OmbrixClient> as OmbrixClient)
  const list = use(() => useSidebarConversationsQuery('workspace'))
  await expect.poll(() => answerFirst).toBeDefined()
  void dropConversation(queryClient, 'sara', ids.shift()!)
  await new Promise((resolve) => setTimeout(resolve, 300))
  answerFirst!()
  await expect.poll(() => flattenConversationPages(list.data.value).map(({ id }) => id)).toEqual(['b', 'c'])
})

test('what a search found stays while the next keyword loads, but never for another person', async () => {
  startSignedInApp()
  const answers = mockApi('searchConversations')
  const keyword = ref('  ')
  const { data } = use(() => useConversationSearchQuery('workspace', keyword))
  await soon()
  expect(answers).toHaveLength(0)
  keyword.value = ' sky '
  await soon()
  await answers[0]!.resolve([conversation()])
  keyword.value = 'skyline'
  await soon()
  expect(data.value).toHaveLength(1)
  signIn('omid')
  await soon()
  expect(data.value).toBeUndefined()
})
