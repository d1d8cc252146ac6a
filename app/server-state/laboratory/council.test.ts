import { ClientError } from '@api/ClientError'
import type { OmbrixClient } from '@api/client'
import { expect, test } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { usePinConversationMutation } from '../conversations/conversationMutations'
import { flattenConversationPages } from '../conversations/conversationPages'
import { dropConversation } from '../conversations/conversationRemoval'
import { applyConversationTitleUpdate } from '../conversations/conversationWriters'
import { conversation, question } from '../testing/records'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { council } from './council'
import { flattenLabHistory } from './createLaboratory'

const serve = (api: Partial<OmbrixClient>) => provideService('$api', api as OmbrixClient)

test('a lab that was never set up is no failure, and setting it up shows at once', async () => {
  startSignedInApp()
  serve({
    getCouncil: () => Promise.reject(new ClientError('http', 'Not found', { status: 404 })),
    initializeCouncil: async () => ({ id: 'lab' }),
  })
  const { data, isSuccess } = use(council.useLabQuery)
  await expect.poll(() => isSuccess.value).toBe(true)
  expect(data.value).toBeNull()
  await use(council.useInitializeMutation).mutateAsync()
  expect(data.value).toEqual({ id: 'lab' })
})

test('the history is read page by page, the newest first, and shows every message once', async () => {
  startSignedInApp()
  const pages: number[] = []
  const messages = [
    [question({ id: 'b' }), question({ id: 'c' })],
    [question({ id: 'a' }), question({ id: 'b' })],
  ]
  serve({
    async getCouncilConversationMessages(_, { page }) {
      pages.push(page)
      return { messages: messages[page - 1]!, totalPages: 2 }
    },
  })
  const history = use(() => council.useConversationHistoryQuery('conversation', 'IDLE'))
  await expect.poll(() => history.hasNextPage.value).toBe(true)
  await history.fetchNextPage()
  expect(history.hasNextPage.value).toBe(false)
  expect(pages).toEqual([1, 2])
  expect(flattenLabHistory(history.data.value).map(({ id }) => id)).toEqual(['a', 'b', 'c'])
})

test('its list follows events, and a refused pin is taken back', async () => {
  const { queryClient } = startSignedInApp()
  serve({ getCouncilConversations: async () => ({ conversations: [conversation()], totalPages: 1 }) })
  const { data } = use(council.useConversationsQuery)
  const shown = () => flattenConversationPages(data.value)[0]
  await expect.poll(shown).toBeDefined()
  const update = { conversationId: 'conversation', title: 'Blue' }
  await applyConversationTitleUpdate(queryClient, 'sara', update)
  expect(shown()).toMatchObject({ title: 'Blue', isPinned: false })

  const answers = mockApi('getSingleConversation')
  use(usePinConversationMutation).mutate({ conversationId: 'conversation', isPinned: true })
  await soon()
  expect(shown()?.isPinned).toBe(true)
  await answers[0]!.reject(new Error('refused'))
  expect(shown()).toMatchObject({ isPinned: false, pinnedAt: null })
})

test('a deletion reads a partly loaded list again, or the next page would skip a row', async () => {
  const { queryClient } = startSignedInApp()
  const stored = ['a', 'b', 'c'].map((id) => conversation({ id }))
  serve({ getCouncilConversations: async () => ({ conversations: stored.slice(0, 2), totalPages: 2 }) })
  const { data } = use(council.useConversationsQuery)
  const shown = () => flattenConversationPages(data.value).map(({ id }) => id)
  await expect.poll(shown).toEqual(['a', 'b'])
  stored.shift()
  await dropConversation(queryClient, 'sara', 'a')
  await expect.poll(shown).toEqual(['b', 'c'])
})
