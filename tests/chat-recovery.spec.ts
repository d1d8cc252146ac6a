import { cutCalls, holdBack, playMishap } from './localService'
import { expect, type Page, test } from './test'
import { ask, askInVain, field, messages, newChat, openConversation, openNewChat, row } from './writing'

const list = (page: Page) => page.locator('section:has(> div [data-conversation-id])').last()
const transcript = (page: Page) => page.locator('[data-virtual-scroll-root]')

async function scrollToOldest(page: Page, text: string) {
  await expect(async () => {
    await transcript(page).press('Home')
    await expect(page.getByText(text)).toBeVisible({ timeout: 500 })
  }).toPass()
}

test('a message deleted while the tab was closed is gone from a restored older page', async ({ page }) => {
  const { api, conversationId } = await openConversation(page, { conversations: 1, messages: 2 })
  const comment = (content: string) =>
    api.createMessage({ conversationId, content, trackingId: crypto.randomUUID() })
  const { userMessage } = await comment('A secret')
  for (let count = 0; count < 40; count++) await comment(`Comment ${count}`)
  await page.reload()
  await scrollToOldest(page, 'A secret')

  await page.goto('about:blank')
  await api.deleteMessage(userMessage.id)
  await page.goto(`/en/chat/${conversationId}`)
  await scrollToOldest(page, 'Message 1.')
  await expect(page.getByText('A secret')).toHaveCount(0)
})

test('the sidebar lists every conversation once, whatever moves between its pages', async ({ page }) => {
  const { api, workspaceId } = await openConversation(page, { conversations: 150, messages: 2 })
  const pageOf = async (page: number) =>
    (await api.getConversationsForSidebar(workspaceId, { page, limit: 30 })).conversations
  for (const { id } of (await pageOf(1)).slice(1, 3)) await api.deleteConversation(id)
  await expect(row(page, 'Conversation 3')).toHaveCount(0)
  const oldest = (await pageOf(5)).at(-1)!
  await api.createMessage({ conversationId: oldest.id, content: 'Still there?', trackingId: 'late' })
  await expect(row(page, oldest.title)).toBeInViewport()

  const seen = new Set<string>()
  await expect
    .poll(
      async () => {
        const shown = await list(page).evaluate((element) => {
          element.scrollTop += 1200
          return [...element.querySelectorAll<HTMLElement>('[data-conversation-id]')].map(
            ({ dataset }) => dataset.conversationId!,
          )
        })
        expect(new Set(shown).size).toBe(shown.length)
        for (const id of shown) seen.add(id)
        return seen.size
      },
      { intervals: [100], timeout: 30_000 },
    )
    .toBe(148)
})

test('an older page that fails to load says so', async ({ page }) => {
  const cut = await cutCalls(page, /cursor=/)
  await openConversation(page, { conversations: 1, messages: 50 })
  await scrollToOldest(page, 'Couldn’t load more')
  await cut.mend()
  await scrollToOldest(page, 'Message 1.')
})

test('a failed page of the sidebar says so, and waits for a retry', async ({ page }) => {
  const cut = await cutCalls(page, /conversations\?page=3/)
  await openConversation(page, { conversations: 90, messages: 2 })
  const failure = list(page).getByRole('alert')
  const reach = (target: typeof failure) =>
    expect(async () => {
      await list(page).evaluate((element) => element.scrollTo(0, element.scrollHeight))
      await expect(target).toBeVisible({ timeout: 500 })
    }).toPass()
  await reach(failure)
  expect(cut.calls).toBeLessThan(10)
  await cut.mend()
  await failure.getByRole('button', { name: 'Try again' }).click()
  await reach(row(page, 'Conversation 90'))
})

test('Back does not bring the conversation of a lost workspace back', async ({ page }) => {
  const { api } = await openConversation(page)
  const { id: workspaceId } = await api.createWorkspace({ workspaceName: 'Short-lived' })
  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'first' }
  const { conversation } = await api.createMessageAskingAI({ ...ask, content: 'Our plans' })
  await page.goto(`/en/chat/${conversation.id}`)
  await expect(page.getByRole('region', { name: 'Workspace' })).toContainText('Short-lived')
  await expect(messages(page).first()).toContainText('Our plans')
  await newChat(page)
  await expect(page).toHaveURL(/\/chat$/)
  await api.deleteWorkspace(workspaceId)
  await expect(page.getByRole('region', { name: 'Workspace' })).not.toContainText('Short-lived')
  const release = await holdBack(page, `/conversations/${conversation.id}`)
  await page.goBack()
  // The route has settled: on the conversation, or on a new chat again if the loss was reported once more.
  const greeting = page.getByRole('region', { name: 'Suggestions' })
  await expect
    .poll(async () => page.url().includes(conversation.id) !== (await greeting.count()) > 0)
    .toBe(true)
  await expect(messages(page)).toHaveCount(0)
  release()
})

test('a question refused as busy goes again when that answer has already ended', async ({ page }) => {
  const { email } = await openConversation(page)
  await playMishap({
    operation: 'createMessageAskingAI',
    email,
    refuse: { status: 409, code: 'CONVERSATION_IS_BUSY' },
  })
  await field(page).fill('Am I late?')
  await field(page).press('Enter')
  await expect(messages(page)).toHaveCount(4)
})

test('an answer has its buttons although its new chat was left at once', async ({ page }) => {
  await openNewChat(page)
  const release = await holdBack(page, '/messages/ask')
  await ask(page, 'Are you there?')
  await newChat(page)
  release()
  await expect(row(page, 'Are you there?')).toContainText('This is a sample answer')
  await row(page, 'Are you there?').getByRole('link').click()
  await expect(messages(page).last().getByRole('button', { name: 'Regenerate' })).toBeAttached()
})

test('a history that can’t be read says so above an unsent question', async ({ page }) => {
  const person = await openConversation(page)
  await cutCalls(page, /\/messages\?/)
  await row(page, 'Conversation 2').getByRole('link').click()
  await askInVain(page, person, 'Refused')
  await expect(page.getByText('Couldn’t load more')).toBeVisible()
})

test('where no WebSocket gets through, an answer is read until it is whole, also from elsewhere', async ({
  page,
}) => {
  test.slow()
  await page.routeWebSocket(/.*/, (socket) => socket.close())
  await openConversation(page)
  await field(page).fill('Without events? demo:long')
  await field(page).press('Enter')
  await expect(page.getByText('Live updates aren’t reaching you')).toBeVisible({ timeout: 20_000 })
  const regenerate = messages(page).last().getByRole('button', { name: 'Regenerate' })
  await expect(regenerate).toBeAttached({ timeout: 20_000 })

  const menu = row(page, 'Conversation 1').getByRole('button')
  await field(page).fill('And again? demo:long')
  await field(page).press('Enter')
  await expect(menu).toHaveCount(0)
  await page.getByRole('button', { name: 'New chat' }).click()
  await expect(menu).toBeVisible({ timeout: 20_000 })
})

test('a draft stays with its conversation, and undo does not reach into another', async ({ page }) => {
  const { api } = await openConversation(page)
  await api.createWorkspace({ workspaceName: 'Elsewhere' })
  await page.reload()
  await expect(messages(page)).toHaveCount(2)
  await field(page).pressSequentially('thanks @omid')
  await field(page).press('Enter')
  await expect(messages(page).nth(2)).toContainText('thanks @omid')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(messages(page)).toHaveCount(0)
  await field(page).press('ControlOrMeta+z')
  await field(page).pressSequentially('Half a thought')
  await expect(field(page)).toHaveText('Half a thought')

  const address = page.url()
  const switcher = page.getByRole('region', { name: 'Workspace' })
  await switcher.getByRole('button').first().click()
  await switcher.getByText('Elsewhere').click()
  await expect(page).toHaveURL(/\/chat$/)
  await expect(field(page)).toHaveText('')
  await page.goBack()
  await expect(page).toHaveURL(address)
  await expect(field(page)).toHaveText('Half a thought')
})

test('a share that can’t be reached offers a retry, and its link may carry a language', async ({ page }) => {
  const { api, conversationId } = await openConversation(page)
  const { shareId } = await api.createConversationShare(conversationId)
  const cut = await cutCalls(page, /\/shares\//)
  await page.goto(`/en//shared/chat/${shareId}`)
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(retry).toBeVisible()
  await cut.mend()
  await retry.click()
  await expect(messages(page)).toHaveCount(2)
})
