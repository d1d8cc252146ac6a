import { apiOf, holdBack, signedInPerson, signInQuietly } from './localService'
import { serviceUrl } from './people'
import { button, expect, type Page, test } from './test'
import {
  ask,
  askInVain,
  attachPicture,
  field,
  files,
  keptTexts,
  messages,
  newChat,
  openConversation,
  openSharedConversation,
  queue,
  row,
} from './writing'

async function switchTo(page: Page, workspace: string) {
  const switcher = page.getByRole('region', { name: 'Workspace' })
  await switcher.getByRole('button').first().click()
  await switcher.getByText(workspace).click()
  await expect(switcher).toContainText(workspace)
}

const TEXT = 'A long reply that goes on while the workspace disappears'

test('a text whose workspace is taken away in mid-sentence stays, and is sent only where its writer uses it', async ({
  page,
  browser,
}) => {
  const shared = await openSharedConversation(page, browser)
  const posts: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().startsWith(serviceUrl('/messages')))
      posts.push(request.url())
  })
  await field(page).pressSequentially(TEXT.slice(0, 12))
  await attachPicture(page)
  const removal = shared.removeMember()
  await field(page).pressSequentially(TEXT.slice(12), { delay: 40 })
  await removal
  await expect(page.getByRole('region', { name: 'Workspace' })).not.toContainText('Shared')
  await field(page).press('Enter')
  await expect(field(page)).toHaveText(TEXT)
  await expect(files(page)).toHaveCount(1)
  await expect(button(page, 'Use it here')).toBeVisible()
  expect(posts).toEqual([])

  await page.reload()
  await expect(keptTexts(page)).toContainText(TEXT)
  await expect(keptTexts(page)).toContainText('Shared')
  await expect(keptTexts(page)).toContainText('plan.png')
  await keptTexts(page).getByRole('button', { name: 'Use it here' }).click()
  await expect(files(page)).toHaveCount(1)
  await field(page).press('Enter')
  await expect(messages(page).first()).toContainText(TEXT)
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a second window takes no text out of the composer in which it is written', async ({
  page,
  context,
  browser,
}) => {
  const shared = await openSharedConversation(page, browser)
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(messages(other).first()).toBeVisible()
  await field(other).fill('Another reply')
  await expect
    .poll(() => other.evaluate(() => JSON.stringify({ ...localStorage })))
    .toContain('Another reply')
  await field(page).pressSequentially(TEXT.slice(0, 12))
  const removal = shared.removeMember()
  await field(page).pressSequentially(TEXT.slice(12), { delay: 40 })
  await removal
  for (const window of [page, other]) await expect(keptTexts(window)).toHaveCount(1)
  await expect(field(page)).toHaveText(TEXT)
  await expect(field(other)).toHaveText('Another reply')
  await other.close()
  await expect(keptTexts(page)).toHaveText(/Another reply.*Shared/)
})

test('a text whose conversation is deleted by others can be used in a new chat, or set aside', async ({
  page,
  browser,
}) => {
  const { owner, conversationId } = await openSharedConversation(page, browser)
  await page.getByRole('switch', { name: 'Ask a model' }).click()
  await field(page).fill('My reply')
  await owner.deleteConversation(conversationId)
  await expect(page).toHaveURL(/\/chat$/)
  await expect(page.getByRole('main').getByText('a model will answer it')).toBeVisible()
  await expect(field(page)).toHaveText('My reply')
  await expect(button(page, 'Send')).toBeDisabled()
  await newChat(page)
  await expect(field(page)).toHaveText('')
  await expect(keptTexts(page)).toContainText('My reply')
  await field(page).fill('Something new')
  await keptTexts(page).getByRole('button', { name: 'Use it here' }).click()
  await expect(field(page)).toHaveText('My reply')
  await expect(field(page)).toBeFocused()
  await expect(keptTexts(page)).toHaveText(/Something new/)
  await keptTexts(page).getByRole('button', { name: 'Delete' }).click()
  await expect(keptTexts(page)).toHaveCount(0)
  await field(page).press('Enter')
  await expect(messages(page).first()).toContainText('My reply')
})

test('each text of a lost workspace is kept apart, and the open composer is untouched', async ({
  page,
  browser,
}) => {
  const shared = await openSharedConversation(page, browser)
  await askInVain(page, shared, 'A refused question')
  await ask(page, 'demo:slow')
  await expect(button(page, 'Stop the answer')).toBeVisible()
  await ask(page, 'A queued question')
  await expect(queue(page)).toHaveCount(1)
  await field(page).fill('A draft')
  await newChat(page)
  await expect(messages(page)).toHaveCount(0)
  await field(page).fill('A draft for a new chat')

  await switchTo(page, 'Sara')
  await expect(field(page)).toHaveText('')
  await field(page).fill('Untouched')
  await shared.removeMember()
  await expect(keptTexts(page)).toHaveCount(4)
  for (const text of ['A refused question', 'A queued question', 'A draft', 'A draft for a new chat'])
    await expect(keptTexts(page).filter({ hasText: text }).first()).toContainText('Shared')
  await expect(field(page)).toHaveText('Untouched')
  // The next text has moved under the pointer.
  await keptTexts(page).first().getByRole('button', { name: 'Delete' }).dblclick()
  await expect(keptTexts(page)).toHaveCount(3)
})

test('what its writer deletes takes the texts along', async ({ page }) => {
  const person = await openConversation(page)
  await askInVain(page, person, 'A refused question')
  await field(page).fill('A draft')
  await newChat(page)
  await row(page, 'Conversation 1').hover()
  await row(page, 'Conversation 1').getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await button(page, 'Delete').click()
  await expect(row(page, 'Conversation 1')).toHaveCount(0)
  await page.reload()
  await expect(field(page)).toBeFocused()
  await expect(keptTexts(page)).toHaveCount(0)
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage }))
  expect(stored).not.toMatch(/A draft|A refused question/)
})

test('texts of a conversation that was deleted while the app was closed are kept', async ({
  page,
  browser,
}) => {
  const { owner, conversationId } = await openSharedConversation(page, browser)
  await field(page).fill('Written before')
  await page.goto('/download')
  await owner.deleteConversation(conversationId)
  // Another window is about to keep it too.
  await page.evaluate(() => {
    const [key, text] = Object.entries(localStorage).find(([, value]) => value.includes('Written before'))!
    localStorage.setItem(key, JSON.stringify({ ...JSON.parse(text), kept: 'lost' }))
  })
  await page.goto('/en/chat')
  await expect(keptTexts(page)).toHaveText([/Written before/])
  await expect(keptTexts(page)).toHaveCount(1)
  expect(await apiOf(page).getAllWorkspaces()).toHaveLength(2)
})

test('what was written after a first question stays with it if the page closes elsewhere', async ({
  page,
}) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  const release = await holdBack(page, '/messages/ask')
  await ask(page, 'First')
  await expect(row(page, 'First')).toBeVisible()
  await ask(page, 'Queued')
  await expect(queue(page)).toHaveCount(1)
  await field(page).fill('A draft')
  await page.getByRole('button', { name: /^Laboratory/ }).click()
  await page.getByRole('button', { name: /^Council/ }).click()
  await page.getByRole('link', { name: 'Start a Council' }).click()
  await expect(button(page, 'Get started')).toBeVisible()
  const storedKeys = () => page.evaluate(() => Object.keys(localStorage).join())
  expect(await storedKeys()).toMatch(/unsent:[^,]+:chat:/)
  release()
  await expect.poll(storedKeys).not.toMatch(/unsent:[^,]+:chat:/)
  await page.goto('/en/chat')
  await row(page, 'First').getByRole('link').click()
  await expect(field(page)).toHaveText('A draft')
  await expect(queue(page)).toContainText('Queued')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('words written before a conversation has loaded go on with its draft', async ({ page, browser }) => {
  const shared = await openSharedConversation(page, browser)
  await field(page).fill('An old draft')
  await switchTo(page, 'Sara')
  // An ended session empties the cache.
  await page.context().clearCookies({ name: /zorvan/ })
  await page.reload()
  await expect(page).toHaveURL(/sign-in/)
  await signInQuietly(page, shared)
  const release = await holdBack(page, `/conversations/${shared.conversationId}`)
  await page.goto(`/en/chat/${shared.conversationId}`)
  await field(page).pressSequentially(': I agree')
  release()
  await field(page).pressSequentially(' with all')
  await expect(field(page)).toHaveText('An old draft: I agree with all')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a refused first question leads back to its workspace', async ({ page, browser }) => {
  const shared = await openSharedConversation(page, browser)
  await switchTo(page, 'Sara')
  await askInVain(page, shared, 'How do I tell my boss?')
  await switchTo(page, 'Shared')
  await expect(messages(page)).toHaveCount(0)
  await page.goBack()
  await expect(messages(page)).toContainText('How do I tell my boss?')
  await expect(page.getByRole('region', { name: 'Workspace' })).toContainText('Sara')
})

test('a refused question is kept when its workspace is taken away while no composer is open', async ({
  page,
  browser,
}) => {
  const shared = await openSharedConversation(page, browser)
  await askInVain(page, shared, 'Asked in vain')
  await page.goto('/en/models')
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
  await shared.removeMember()
  await expect(page.getByText('You no longer have access to the workspace “Shared”')).toBeVisible()
  await page.getByRole('link', { name: 'Open Zorvan' }).click()
  await expect(keptTexts(page)).toContainText('Asked in vain')
})
