import {
  apiOf,
  cutCalls,
  cutSockets,
  fillBrains,
  fillWorkspace,
  holdBack,
  playMishap,
  signedInPerson,
} from './localService'
import { button, expect, type Page, test } from './test'
import { translatePage } from './translatePage'
import { PICTURE, storedDrafts } from './writing'

const row = (page: Page, title: string) => page.locator('[data-conversation-id]').filter({ hasText: title })

/** Three conversations, from "Conversation 1" on. */
async function openList(page: Page) {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 3, messages: 2 })
  await page.goto('/en/chat')
  await expect(row(page, 'Conversation 3')).toBeVisible()
  return { ...person, conversationId }
}

async function choose(page: Page, title: string, action: string) {
  await row(page, title).hover()
  await row(page, title).getByRole('button', { name: 'Conversation options' }).click()
  await page.getByRole('menuitem', { name: action, exact: true }).click()
}

async function rename(page: Page, title: string, newTitle: string) {
  await choose(page, title, 'Rename')
  const field = page.getByRole('textbox', { name: 'Rename' })
  await expect(field).toBeFocused()
  await field.fill(newTitle)
  await field.press('Enter')
}

test('a second window follows, also when the conversation that it shows is deleted', async ({
  page,
  context,
}) => {
  await openList(page)
  const second = await context.newPage()
  await second.goto('/en/chat')
  await rename(page, 'Conversation 2', 'Blue sky')
  await row(second, 'Blue sky').getByRole('link').click()
  await expect(second).toHaveURL(/\/chat\/.+/)
  await second.locator('.composer-text').fill('A draft')
  await expect(row(page, 'Blue sky')).toContainText('A draft')

  await choose(page, 'Blue sky', 'Delete')
  await expect(page.getByRole('alertdialog')).toContainText('1 message that you haven’t sent')
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(second).toHaveURL(/\/chat$/)
  await expect(row(second, 'Blue sky')).toHaveCount(0)
  await expect(second.locator('.composer-text')).toHaveText('')
  await expect(row(page, 'Blue sky')).toHaveCount(0)
  for (const window of [page, second])
    await expect(window.getByText('This conversation is no longer available to you')).toHaveCount(0)
})

test('a page translation doesn’t keep old titles', async ({ page }) => {
  await openList(page)
  await row(page, 'Conversation 2').getByRole('link').click()
  await page.locator('body').evaluate(translatePage)
  const header = page.locator('h1 bdi')
  await expect(header.locator('font')).toHaveText('Conversation 2')
  // Each has other parts, since every direction is an element of its own.
  const titles = ['Conversation 2', 'Blue sky', 'Blue آسمان آبی and sky', 'آسمان Blue sky 2', 'Sky']
  for (const [at, title] of titles.slice(1).entries()) {
    await rename(page, titles[at]!, title)
    await expect(header).toHaveText(title)
    await expect(header.locator('font').first()).toBeVisible()
    await expect(row(page, title)).toBeVisible()
  }
})

test('a search finds what is renamed or written elsewhere, also when it is shown from the cache', async ({
  page,
}) => {
  const { uid } = await openList(page)
  const api = apiOf(page)
  await page.keyboard.press('Control+k')
  const search = page.getByRole('dialog', { name: 'Search conversations' })
  await search.getByRole('combobox').fill('quince')
  await expect(search.getByText('Nothing found')).toBeVisible()
  const [workspace] = await api.getAllWorkspaces()
  const { conversations } = await api.getConversationsForSidebar(workspace!.id, { page: 1, limit: 3 })
  await api.updateConversation(conversations[0]!.id, { title: 'Quince jam' })
  await expect(search.getByRole('option')).toHaveCount(1)
  const message = { conversationId: conversations[1]!.id, content: 'More quince', trackingId: uid }
  await api.createMessage(message)
  await expect(search.getByRole('option')).toHaveCount(2)

  await search.getByRole('combobox').fill('')
  await api.updateConversation(conversations[2]!.id, { title: 'Quince tart' })
  await expect(row(page, 'Quince tart')).toBeVisible()
  const release = await holdBack(page, /\/search\?/)
  await search.getByRole('combobox').fill('quince')
  await expect(search.getByRole('option')).toHaveCount(2)
  release()
  await expect(search.getByRole('option')).toHaveCount(3)

  // Enter opens the highlighted one, whatever a new message does to the order.
  await api.createMessage({ ...message, conversationId: conversations[2]!.id, trackingId: 'another' })
  await expect(search.getByRole('option').first()).toContainText('Quince tart')
  await expect(search.getByRole('option', { selected: true })).toContainText('Quince jam')
})

test('a change that is refused goes back to what was, and says why', async ({ page }) => {
  const { email } = await openList(page)
  const refuse = { status: 422, code: 'CONVERSATION_IS_BUSY' }
  await playMishap({ operation: 'updateConversation', email, refuse })
  const letGo = await holdBack(page, '/conversations/*')
  await rename(page, 'Conversation 2', 'Blue sky')
  await expect(row(page, 'Blue sky')).toBeVisible()
  letGo()
  await expect(page.getByText('Another answer is still being written')).toBeVisible()
  await expect(row(page, 'Conversation 2')).toBeVisible()
  await expect(row(page, 'Blue sky')).toHaveCount(0)
})

test('odd records cost no more than their own rows', async ({ page }) => {
  const { email, conversationId } = await openList(page)
  const odd = (operation: string, change: Record<string, unknown>) =>
    playMishap({ operation, email, times: 9, change })
  const lastMessage = { userId: null, content: null, role: 'ASSISTANT', updatedAt: null }
  await odd('getConversationsForSidebar', {
    'conversations.0': null,
    'conversations.1.lastMessage': lastMessage,
  })
  await odd('getAllWorkspaces', { '0.members': null })
  await odd('getMessages', { 'messages.0': null, 'messages.1.createdAt': null })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.locator('[data-conversation-id]')).toHaveCount(2)
  await expect(page.locator('[data-message-id]')).toHaveCount(1)
  await expect(page.getByText('1970')).toHaveCount(0)
  await page.evaluate("location.hash = 'settings/profile'")
  await expect(page.getByRole('button', { name: 'Sign out' })).toBeVisible()
})

test('folders stay when reading them again fails', async ({ page }) => {
  const { email, uid } = await signedInPerson(page)
  const { workspaceId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await apiOf(page).createFolder({
    workspaceId,
    name: 'Travel',
    iconName: 'icon-[solar--folder-bold]',
    iconColor: '#F97316',
  })
  await page.goto('/en/chat')
  await page.getByRole('button', { name: 'Folders' }).click()
  const folder = page.getByRole('button', { name: 'Travel', exact: true })
  await expect(folder).toBeVisible()

  const refuse = { status: 403, code: 'FORBIDDEN' }
  await playMishap({ operation: 'getAllFoldersInWorkspace', email, times: 9, refuse })
  const refused = page.waitForResponse((response) => response.status() === 403)
  await cutSockets(email)
  await refused
  await folder.click()
  await expect(page.getByText('This folder is empty')).toBeVisible()
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(page.locator('.composer-text')).toBeFocused()
  await page.getByText('This folder is empty').click()
  await page.keyboard.type('Where to ?')
  await page.keyboard.press('ArrowLeft')
  await page.getByRole('button', { name: 'New chat', exact: true }).focus()
  await page.keyboard.type('go')
  await expect(page.locator('.composer-text')).toHaveText('Where to go?')
})

test('a double click on a folder leaves the conversation alone that comes under the pointer', async ({
  page,
}) => {
  const { uid } = await signedInPerson(page)
  const { workspaceId } = await fillWorkspace({ uid, conversations: 8, messages: 2 })
  const api = apiOf(page)
  const look = { iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
  const { id: folderId } = await api.createFolder({ workspaceId, name: 'Travel', ...look })
  const ask = { workspaceId, folderId, conversationId: null, askFrom: 'AUTO', content: 'Where to go?' }
  for (const trackingId of ['1', '2', '3', '4']) await api.createMessageAskingAI({ ...ask, trackingId })
  await page.goto('/en/chat')
  await page.getByRole('button', { name: 'Folders' }).click()
  await page
    .getByRole('button', { name: 'Travel', exact: true })
    .dblclick({ position: { x: 60, y: 10 }, delay: 40 })
  await expect(page.getByRole('link', { name: 'Where to go?' })).toHaveCount(4)
  await expect(page.getByRole('textbox', { name: 'Rename' })).toHaveCount(0)
})

test('after a reload, an opened folder is there before the workspaces are read, and its rows stay where they are', async ({
  page,
}) => {
  const { uid } = await signedInPerson(page)
  const { workspaceId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  const api = apiOf(page)
  const look = { iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
  const { id: folderId } = await api.createFolder({ workspaceId, name: 'Travel', ...look })
  const ask = { workspaceId, folderId, conversationId: null, askFrom: 'AUTO', trackingId: '1' }
  await api.createMessageAskingAI({ ...ask, content: 'Where to go?' })
  await page.goto('/en/chat')
  await button(page, 'Folders').click()
  await button(page, 'Travel').click()
  const listed = row(page, 'Where to go?')
  await expect(listed).toBeVisible()
  await page.evaluate(() =>
    indexedDB.databases().then((all) => all.map(({ name }) => indexedDB.deleteDatabase(name!))),
  )

  const release = await holdBack(page, '/workspaces')
  await page.reload()
  await expect(listed).toBeVisible()
  const place = await listed.boundingBox()
  release()
  await expect(button(page, 'Folder options: Travel')).toBeVisible()
  expect(await listed.boundingBox()).toEqual(place)
})

test('conversations appear together with the open Brains above them, but don’t wait for ever', async ({
  page,
}) => {
  const { uid } = await openList(page)
  await fillBrains({ uid })
  await page.evaluate(() =>
    indexedDB.databases().then((all) => all.map(({ name }) => indexedDB.deleteDatabase(name!))),
  )
  const listed = row(page, 'Conversation 3')
  const brains = /\/brains\?/
  await holdBack(page, brains)
  await page.reload()
  await expect(listed).toBeVisible()
  await button(page, 'Brains').click()
  await expect(button(page, 'Brains')).toHaveAttribute('aria-expanded', 'true')
  await expect(listed).toBeVisible()

  await cutCalls(page, brains)
  await page.reload()
  await expect(listed).toBeVisible()

  const release = await holdBack(page, brains)
  const answered = page.waitForResponse(/\/conversations\?/)
  await page.reload()
  // As first painted.
  const place = listed.evaluate(
    (element) =>
      new Promise<number>((resolve) => {
        requestAnimationFrame(() => setTimeout(() => resolve(element.getBoundingClientRect().y)))
      }),
  )
  await answered
  await expect(button(page, 'Brains')).toBeVisible()
  await expect(button(page, 'Folders')).toBeHidden()
  release()
  await expect(page.getByRole('button', { name: /^Travel ideas/ })).toBeVisible()
  expect((await listed.boundingBox())!.y).toBe(await place)
})

test('rows stay under the eye while another window lifts one to the top', async ({ page, context }) => {
  const { uid } = await signedInPerson(page)
  const { workspaceId } = await fillWorkspace({ uid, conversations: 60, messages: 2 })
  await page.goto('/en/chat')
  const watched = page.locator('[data-conversation-id]').nth(20)
  await watched.evaluate((element) => element.scrollIntoView({ block: 'center' }))
  let id = await watched.getAttribute('data-conversation-id')
  const place = () =>
    page.locator(`[data-conversation-id="${id}"]`).evaluate((element) => element.getBoundingClientRect().top)
  const lifted = page.locator('[data-conversation-id]').nth(28)
  const address = await lifted.getByRole('link').getAttribute('href')
  await expect.poll(place).toBeGreaterThan(100)
  const before = await place()

  const other = await context.newPage()
  await other.goto(address!)
  await other.locator('.composer-text').fill('Good morning')
  await other.keyboard.press('Enter')
  const first = page.locator('[data-conversation-id]').first()
  await expect(first).toContainText('Good morning')
  await expect.poll(async () => Math.abs((await place()) - before)).toBeLessThan(3)

  await first.evaluate((element) => element.scrollIntoView({ block: 'center' }))
  // The first one moves once more when its answer is complete.
  const second = page.locator('[data-conversation-id]').nth(1)
  await second.hover()
  id = await second.getAttribute('data-conversation-id')
  const aimedAt = await place()
  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'new' }
  await apiOf(page).createMessageAskingAI({ ...ask, content: 'Good evening' })
  await expect(first).toContainText('Good evening')
  expect(await place()).toBe(aimedAt)
  const aimed = page.locator(`[data-conversation-id="${id}"]`)
  await aimed.hover()
  await button(aimed, /^Conversation options/).click()
  await expect(page.getByRole('menu')).toBeVisible()
  expect(await place()).toBe(aimedAt)
  await page.keyboard.press('Escape')
  await page.locator('.composer-text').hover()
  await expect(first).toBeInViewport({ ratio: 1 })
})

test('a conversation stays in sight when a question moves it to the top', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 60, messages: 2 })
  await page.setViewportSize({ width: 1280, height: 1000 })
  await page.goto('/en/chat')
  const rows = page.locator('[data-conversation-id]')
  /** The mouse stays on the list meanwhile. */
  async function askIn(index: number, question: string) {
    await rows.nth(index).click()
    await expect(page.locator('.composer-text')).toBeFocused()
    await page.keyboard.type(question)
    await page.keyboard.press('Enter')
    await expect(rows.first()).toContainText(question)
  }
  for (const question of ['Good morning', 'Good day', 'Good evening']) await askIn(7, question)
  await expect(rows.first()).toBeInViewport({ ratio: 1 })

  await page.setViewportSize({ width: 390, height: 844 })
  const toggle = button(page.getByRole('main'), 'Show or hide the sidebar')
  await toggle.click()
  await rows.nth(25).click()
  await page.locator('.composer-text').click()
  await page.keyboard.type('Good night')
  await page.keyboard.press('Enter')
  await expect(rows.first()).toContainText('Good night')
  await toggle.click()
  await expect(rows.first()).toBeInViewport({ ratio: 1 })
})

test('a new name is typed on while its conversation moves to the top and the phone is turned', async ({
  page,
}) => {
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 60, messages: 2 })
  await page.goto('/en/chat')
  const last = row(page, 'Conversation 60')
  await expect(async () => {
    await page.locator('[data-conversation-id]').last().scrollIntoViewIfNeeded()
    await expect(last).toBeInViewport({ timeout: 500 })
  }).toPass()
  await choose(page, 'Conversation 60', 'Rename')
  const field = page.getByRole('textbox', { name: 'Rename' })
  await expect(field).toBeFocused()
  await page.keyboard.type('Blue')
  const rows = page.locator('[data-conversation-id]')
  const conversationId = (await rows.last().getAttribute('data-conversation-id'))!
  await apiOf(page).createMessage({ conversationId, content: 'From another device', trackingId: 'lift' })
  await expect(rows.first().locator(field)).toBeVisible()
  await page.keyboard.type(' sky')
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(page.locator('.main-sidebar')).toHaveClass(/is-drawer-open/)
  await page.keyboard.type(' at')
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(page.locator('.main-sidebar')).not.toHaveClass(/is-drawer-open/)
  await page.keyboard.type(' sea')
  await expect(field).toHaveValue('Blue sky at sea')
  // The rest of the name of a deleted conversation is no question.
  await apiOf(page).deleteConversation(conversationId)
  await expect(field).toHaveCount(0)
  await page.keyboard.type(' above')
  await expect(page.locator('.composer-text')).toHaveText('')
})

test('a new name is typed on while another window adds a file to the open draft', async ({
  page,
  context,
}) => {
  await openList(page)
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(page).toHaveURL(/\/chat\/.+/)
  await page.locator('.composer-text').fill('A draft')
  await expect.poll(() => storedDrafts(page)).toContain('A draft')
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(other.locator('.composer-text')).toHaveText('A draft')
  await choose(page, 'Conversation 3', 'Rename')
  const field = page.getByRole('textbox', { name: 'Rename' })
  await expect(field).toBeFocused()
  await page.keyboard.type('Blue')
  await other.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(1)
  await page.keyboard.type(' sky')
  await expect(field).toHaveValue('Blue sky')
})

test('a folder’s name is typed on while the first conversation arrives', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await page.getByRole('button', { name: 'Folders', exact: true }).click()
  await page.getByRole('button', { name: 'New folder' }).click()
  const field = page.getByRole('textbox', { name: 'Name' })
  await expect(field).toBeFocused()
  await page.keyboard.type('Bread')
  const api = apiOf(page)
  const workspaceId = (await api.getAllWorkspaces())[0]!.id
  const question = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'first' }
  await api.createMessageAskingAI({ ...question, content: 'Hello' })
  await expect(row(page, 'Hello')).toBeVisible()
  await page.keyboard.type(' and cake')
  await expect(field).toHaveValue('Bread and cake')

  await page.keyboard.press('Enter')
  // The second time, the form is loaded, and opens while the menu still has the focus.
  for (const name of ['Bread and cake', 'Bread and cake, too']) {
    await page.getByRole('button', { name: `Folder options: ${name}`, exact: true }).click()
    await page.getByRole('menuitem', { name: 'Edit' }).click()
    await expect(field).toBeFocused()
    await page.keyboard.type(', too')
    await page.keyboard.press('Enter')
    await expect(page.getByRole('button', { name: `${name}, too`, exact: true })).toBeVisible()
  }
})
