import type { Conversation, ConversationListPage } from '@api/records'
import type { InfiniteData } from '@tanstack/vue-query'
import { beforeEach, describe, expect, test } from 'vitest'
import { useService } from '@/foundation/runtime/services'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { conversation, minute } from '../testing/records'
import { mockApi, signIn, soon, startSignedInApp, use } from '../testing/signedInApp'
import {
  useDeleteConversationMutation,
  usePinConversationMutation,
  useUpdateConversationMutation,
} from './conversationMutations'
import { applyConversationPinChange, applyConversationTitleUpdate } from './conversationWriters'
import { listLiftedConversation } from './listRefresh'

const sidebar = conversationQueryKeys.sidebar('sara', 'workspace')
const search = conversationQueryKeys.search('sara', 'workspace', 'sky')
const detail = conversationQueryKeys.detail('sara', 'conversation')
const refusal = new Error('refused')
let app: ReturnType<typeof startSignedInApp>

const pages = (...lists: Conversation[][]) => ({
  pages: lists.map((conversations) => ({ conversations, totalPages: lists.length })),
  pageParams: lists.map((_, index) => index + 1),
})
const listed = () =>
  app.queryClient
    .getQueryData<InfiniteData<ConversationListPage>>(sidebar)!
    .pages.map(({ conversations }) => conversations.map(({ id }) => id))
const shown = () => app.queryClient.getQueryData<Conversation>(detail)

beforeEach(() => {
  app = startSignedInApp()
  const others = ['a', 'b', 'c'].map((id) => conversation({ id }))
  app.queryClient.setQueryData(sidebar, pages([others[0]!], [others[1]!, conversation(), others[2]!]))
  app.queryClient.setQueryData(search, [conversation()])
  app.queryClient.setQueryData(detail, conversation())
})

describe('renaming', () => {
  const rename = { conversationId: 'conversation', data: { title: 'Blue' } }

  test('shows at once, and an older answer that comes meanwhile does not undo it', async () => {
    const answers = mockApi('updateConversation')
    let finishReading = (_: Conversation) => {}
    const reading = app.queryClient.fetchQuery({
      queryKey: detail,
      queryFn: () => new Promise<Conversation>((resolve) => (finishReading = resolve)),
    })
    use(useUpdateConversationMutation).mutate(rename)
    await soon()
    expect(shown()?.title).toBe('Blue')
    finishReading(conversation())
    await reading
    expect(shown()?.title).toBe('Blue')
    await answers[0]!.resolve()
    expect(shown()?.title).toBe('Blue')
  })

  test('refused, it takes back the title alone', async () => {
    const answers = mockApi('updateConversation')
    use(useUpdateConversationMutation).mutate(rename)
    await soon()
    const pin = { conversationId: 'conversation', isPinned: true }
    await applyConversationPinChange(app.queryClient, 'sara', pin)
    await answers[0]!.reject(refusal)
    expect(shown()).toMatchObject({ title: 'The sky', isPinned: true })
    expect(app.queryClient.getQueryData(search)).toMatchObject([{ title: 'The sky' }])
  })

  test('refused, it leaves the title that somebody else has given since', async () => {
    const answers = mockApi('updateConversation')
    use(useUpdateConversationMutation).mutate(rename)
    await soon()
    const title = { conversationId: 'conversation', title: 'Green' }
    await applyConversationTitleUpdate(app.queryClient, 'sara', title)
    await answers[0]!.reject(refusal)
    expect(shown()?.title).toBe('Green')
  })

  test('twice in a row, the later title also arrives later', async () => {
    const requests = mockApi('updateConversation')
    const later = { conversationId: 'conversation', data: { title: 'Green' } }
    use(useUpdateConversationMutation).mutate(rename)
    use(useUpdateConversationMutation).mutate(later)
    await soon()
    expect(shown()?.title).toBe('Green')
    expect(requests).toHaveLength(1)
    await requests[0]!.resolve()
    expect(requests[1]!.sent).toEqual([later.conversationId, later.data])
  })
})

test('unpinning forgets when it was pinned, and toggles nothing if another device has done it', async () => {
  const answers = mockApi('getSingleConversation', 'prioritizeConversation')
  app.queryClient.setQueryData(detail, conversation({ isPinned: true, pinnedAt: minute(3) }))
  const pin = use(usePinConversationMutation)
  pin.mutate({ conversationId: 'conversation', isPinned: false })
  await soon()
  expect(shown()).toMatchObject({ isPinned: false, pinnedAt: null })
  await answers[0]!.reject(refusal)
  expect(shown()).toMatchObject({ isPinned: true, pinnedAt: minute(3) })

  pin.mutate({ conversationId: 'conversation', isPinned: false })
  await soon()
  await answers[1]!.resolve(conversation({ isPinned: false }))
  expect(answers).toHaveLength(2)
  expect(shown()).toMatchObject({ isPinned: false })
})

describe('deleting', () => {
  test('refused, the conversation stands where it stood', async () => {
    const answers = mockApi('deleteConversation')
    use(useDeleteConversationMutation).mutate('conversation')
    await soon()
    expect(listed()).toEqual([['a'], ['b', 'c']])
    expect(app.queryClient.getQueryData(search)).toEqual([])
    await answers[0]!.reject(refusal)
    expect(listed()).toEqual([['a'], ['b', 'conversation', 'c']])
    expect(app.queryClient.getQueryData(search)).toHaveLength(1)
  })

  test('without a response, the conversation stays away if its removal has been announced', async () => {
    const answers = mockApi('deleteConversation')
    use(useDeleteConversationMutation).mutate('conversation')
    await soon()
    deletedRecordsOf(app.queryClient).conversations.add('conversation')
    await app.accessLoss.handleConversationAccessLost('sara', 'conversation')
    await answers[0]!.reject(refusal)
    expect(listed()).toEqual([['a'], ['b', 'c']])
  })

  test('leaves nothing behind, whatever an event or a list that was read before says', async () => {
    const answers = mockApi('deleteConversation')
    use(useDeleteConversationMutation).mutate('conversation')
    await soon()
    const services = { api: useService('$api'), queryClient: app.queryClient }
    await listLiftedConversation(services, 'sara', 'conversation')
    expect(listed()).toEqual([['a'], ['b', 'c']])
    await answers[0]!.resolve()
    expect(shown()).toBeUndefined()
    await app.queryClient.fetchQuery({ queryKey: sidebar, queryFn: () => pages([conversation()]) })
    expect(listed()).toEqual([[]])
  })
})

test('an answer for somebody who has left changes nothing of the next person', async () => {
  const answers = mockApi('updateConversation')
  const mine = conversationQueryKeys.detail('omid', 'conversation')
  app.queryClient.setQueryData(mine, conversation())
  use(useUpdateConversationMutation).mutate({ conversationId: 'conversation', data: { title: 'Blue' } })
  await soon()
  signIn('omid')
  await answers[0]!.resolve()
  expect(app.queryClient.getQueryData(mine)).toEqual(conversation())
})
