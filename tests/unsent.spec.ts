import { type Browser, expect, type Page, test } from '@playwright/test'
import { apiOf, fillWorkspace, holdBack, playMishap, signedInPerson } from './localService'
import { serviceUrl, signIn, signOut } from './people'

const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
const PICTURE = { name: 'plan.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') }

const field = (page: Page) => page.getByRole('textbox')
const files = (page: Page) => page.locator('[data-slot=attachment][data-state=ready]')
const messages = (page: Page) => page.locator('[data-message-id]')
const row = (page: Page, title: string) =>
  page.locator('[data-conversation-id]').filter({ has: page.getByText(title, { exact: true }) })

async function openConversation(page: Page) {
  const person = await signedInPerson(page)
  const place = await fillWorkspace({ uid: person.uid, conversations: 2, messages: 2 })
  await page.goto(`/en/chat/${place.conversationId}`)
  await expect(messages(page).last()).toBeVisible()
  await expect(field(page)).toBeFocused()
  return { ...person, ...place, api: apiOf(page) }
}

/** A conversation in somebody else's workspace, which the page's person has joined. */
async function openSharedConversation(page: Page, browser: Browser) {
  const member = await signedInPerson(page)
  const other = await (await browser.newContext()).newPage()
  await signedInPerson(other, 'Omid')
  const [api, owner] = [apiOf(page), apiOf(other)]
  const { id: workspaceId } = await owner.createWorkspace({ workspaceName: 'Shared' })
  await owner.issueInvitation({ email: member.email, workspaceId })
  const [invitation] = await api.getMyInvitations()
  await api.acceptInvitation({ token: invitation!.token })
  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'first' }
  const { conversation } = await owner.createMessageAskingAI({ ...ask, content: 'Our plans' })
  await page.goto(`/en/chat/${conversation.id}`)
  await expect(messages(page).first()).toContainText('Our plans')
  return { owner, workspaceId, conversationId: conversation.id, uid: member.uid }
}

async function write(page: Page, text: string) {
  await field(page).fill(text)
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(files(page)).toHaveCount(1)
}

test('text and files wait in their conversation, also over a reload', async ({ page }) => {
  await openConversation(page)
  await write(page, 'What is in this picture?')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(files(page)).toHaveCount(0)
  await expect(field(page)).toHaveText('')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('What is in this picture?')
  await expect(files(page)).toHaveCount(1)
  await page.reload()
  await expect(files(page)).toHaveCount(1)
  await field(page).press('Enter')
  await expect(messages(page).nth(2)).toContainText('What is in this picture?')
  await expect(messages(page).nth(2).getByRole('img').first()).toBeVisible()
  await page.reload()
  await expect(messages(page).last()).toBeVisible()
  await expect(field(page)).toHaveText('')
  await expect(files(page)).toHaveCount(0)
})

test('an upload goes on while one looks elsewhere', async ({ page }) => {
  await openConversation(page)
  const pick = (name: string) => page.locator('input[type=file]').setInputFiles({ ...PICTURE, name })
  const release = await holdBack(page, '/assets')
  await pick('plan.png')
  await pick('map.png')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(0)
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(2)
  await row(page, 'Conversation 2').getByRole('link').click()
  release()
  const drafts = () => page.evaluate(() => localStorage['ombrix:composer-drafts'])
  await expect.poll(drafts).toMatch(/plan.png.*map.png/)
  await page.reload()
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(files(page)).toHaveCount(2)
})

test('a sign-out drops a file that could not be uploaded', async ({ page }) => {
  await openConversation(page)
  await page.route(serviceUrl('/assets'), (route) => route.abort())
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(page.locator('[data-slot=attachment][data-state=error]')).toBeVisible()
  const asksBeforeClosing = () =>
    page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
  expect(await asksBeforeClosing()).toBe(true)
  await signOut(page)
  await expect.poll(asksBeforeClosing).toBe(false)
})

test('two windows write apart, and what a closed one leaves waits for the next', async ({ page }) => {
  const { conversationId } = await openConversation(page)
  const other = await page.context().newPage()
  const drafts = () => page.evaluate(() => localStorage['ombrix:composer-drafts'])
  for (const address of [`/en/chat/${conversationId}`, '/en/chat']) {
    for (const each of [page, other]) {
      await each.goto(address)
      await expect(field(each)).toHaveText('')
    }
    await field(page).fill('Written here')
    await expect.poll(drafts).toContain('Written here')
    await field(other).fill('Written there')
    await other.reload()
    await expect(field(other)).toHaveText('Written there')
    await page.reload()
    await expect(field(page)).toHaveText('Written here')
  }
  await other.close()
  await field(page).fill('')
  await page.reload()
  await expect(field(page)).toHaveText('Written there')
})

test('what somebody writes outlives the conversation and the workspace that others take away', async ({
  page,
  browser,
}) => {
  const { owner, workspaceId, conversationId, uid } = await openSharedConversation(page, browser)
  await write(page, 'A long reply')
  await owner.deleteConversation(conversationId)
  await expect(page).toHaveURL(/\/chat$/)
  await expect(field(page)).toHaveText('A long reply')
  await expect(files(page)).toHaveCount(1)

  const { members } = await owner.getWorkspaceById(workspaceId)
  const removal = owner.removeWorkspaceMembers(workspaceId, {
    memberIds: members.filter((member) => member.userId === uid).map(({ id }) => id),
  })
  await field(page).press('End')
  await field(page).pressSequentially(' that goes on while the workspace disappears', { delay: 40 })
  await removal
  await expect(page.getByRole('region', { name: 'Workspace' })).not.toContainText('Shared')
  await expect(field(page)).toHaveText('A long reply that goes on while the workspace disappears')
  await expect(files(page)).toHaveCount(1)
})

test('a question asked offline says so at once, and is sent only when asked again', async ({ page }) => {
  const { api, workspaceId, conversationId } = await openConversation(page)
  await page.context().setOffline(true)
  await field(page).fill('Please do not send this')
  await field(page).press('Enter')
  await expect(messages(page).getByRole('alert')).toContainText('The message was not sent')
  await page.context().setOffline(false)
  await expect(messages(page)).toHaveCount(3)
  const stored = await api.getMessages(workspaceId, conversationId, { limit: 30 })
  expect(JSON.stringify(stored)).not.toContain('Please do not send this')
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(4)
})

test('an unsent question comes back with the model and the Brain that were chosen for it', async ({
  page,
}) => {
  const { api, workspaceId } = await openConversation(page)
  await api.create({ workspaceId, name: 'Garden' })
  await page.goto('/en/chat')
  await page.getByRole('button', { name: 'Brain', exact: true }).click()
  await page.getByRole('option', { name: /Garden/ }).click()
  await field(page).pressSequentially('@alder')
  await expect(page.getByRole('option').first()).toContainText('Alder')
  await field(page).press('Enter')
  await page.keyboard.type('When do tomatoes ripen?')
  const asked = await field(page).textContent()
  await page.context().setOffline(true)
  await field(page).press('Enter')
  await expect(messages(page).getByRole('alert')).toBeVisible()
  await page.context().setOffline(false)
  await page.reload()
  await expect(field(page)).toHaveText(asked!)
  await expect(page.getByRole('button', { name: 'Brains: Garden' })).toBeVisible()
})

test('a correction that is left becomes the draft of its conversation', async ({ page }) => {
  await openConversation(page)
  await field(page).press('ArrowUp')
  await field(page).fill('A better question')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(field(page)).toHaveText('')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('A better question')

  await field(page).fill('')
  await field(page).press('ArrowUp')
  await expect(field(page)).toContainText('Message 1.')
  await field(page).fill('Better still')
  await page.reload()
  await expect(field(page)).toHaveText('Better still')
})

for (const { kind, operation } of [
  { kind: 'question', operation: 'createMessageAskingAI' },
  { kind: 'correction', operation: 'regenerateMessage' },
])
  test(`a ${kind} that meets an ended session comes back once`, async ({ page }) => {
    const person = await openConversation(page)
    if (kind === 'correction') {
      await field(page).press('ArrowUp')
      await expect(field(page)).toContainText('Message 1.')
    }
    await page.context().clearCookies({ name: /zorvan/ })
    await playMishap({
      operation,
      email: person.email,
      refuse: { status: 401, code: 'UNAUTHORIZED' },
      times: 2,
    })
    await field(page).fill('Still there?')
    await field(page).press('Enter')
    await expect(page).toHaveURL(/sign-in/)
    await signIn(page, person)
    await expect(field(page).getByRole('paragraph')).toHaveText(['Still there?'])
  })

test('a full storage loses no draft while the window is open', async ({ page }) => {
  await openConversation(page)
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await field(page).fill('The first')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(field(page)).toHaveText('')
  await field(page).fill('The second')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('The first')
})

test('a new Brain’s words and the one chosen for the next chat survive a stray press and a reload', async ({
  page,
}) => {
  const { api, workspaceId } = await openConversation(page)
  await page.goto('/en/chat')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await button('Brains').click()
  await button('Create a Brain').click()
  await page.getByLabel('Name').fill('Kitchen')
  await page.getByLabel('Description').fill('What we cook, and for whom')
  await page.mouse.click(5, 5)
  await expect(page.getByRole('dialog')).toBeHidden()
  await button('Create a Brain').click()
  await expect(page.getByLabel('Description')).toHaveValue('What we cook, and for whom')
  await button('Cancel').click()
  await button('Create a Brain').click()
  await expect(page.getByLabel('Name')).toHaveValue('')
  await button('Cancel').click()

  await api.create({ workspaceId, name: 'Garden' })
  await button('Brain').click()
  await page.getByRole('option', { name: /Garden/ }).click()
  await expect(button('Brains: Garden')).toBeVisible()
  await page.reload()
  await expect(button('Brains: Garden')).toBeVisible()
})

/** Sends what stands in the field. It reaches the service only when its page has ended. */
async function sendAndReload(page: Page, call: string) {
  const address = page.url()
  await page.route(serviceUrl(call), () => {})
  const sent = page.waitForRequest(serviceUrl(call))
  await field(page).press('Enter')
  const request = await sent
  await field(page).fill('Written since')
  await page.goto('about:blank')
  await page.request.post(request.url(), { headers: request.headers(), data: request.postDataJSON() })
  await page.unroute(serviceUrl(call))
  await page.goto(address)
}

test('a question that arrives while the page is reloaded does not come back as a draft', async ({ page }) => {
  const { conversationId } = await openConversation(page)
  for (const address of [`/en/chat/${conversationId}`, '/en/chat']) {
    await page.goto(address)
    await expect(field(page)).toBeFocused()
    await field(page).fill('Asked once\nand no more')
    await sendAndReload(page, '/messages/ask')
    await expect(field(page)).toHaveText('Written since')
  }
})

test('neither does a corrected one', async ({ page }) => {
  await openConversation(page)
  await field(page).press('ArrowUp')
  await expect(field(page)).toContainText('Message 1.')
  await field(page).fill('A better question')
  await sendAndReload(page, '/messages/regenerate')
  await expect(field(page)).toHaveText('Written since')
  await expect(messages(page).first()).toContainText('A better question')
})

test('what is typed before the workspace is known joins the kept draft, and is sent once', async ({
  page,
}) => {
  await signedInPerson(page)
  // Without a stored cache the workspaces have to be read first.
  await page.addInitScript(() => Object.defineProperty(window, 'indexedDB', { value: undefined }))
  await page.goto('/en/chat')
  await field(page).fill('Kept before')
  await expect
    .poll(() => page.evaluate(() => localStorage['ombrix:composer-drafts']))
    .toContain('Kept before')
  const release = await holdBack(page, '/workspaces')
  await page.reload()
  await field(page).fill('Typed early')
  release()
  await expect(field(page).getByRole('paragraph')).toHaveText(['Kept before', 'Typed early'])
  await field(page).press('Enter')
  await expect(messages(page).first()).toContainText('Typed early')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(messages(page)).toHaveCount(0)
  await expect(field(page)).toHaveText('')
})

test('a question sent while the page is loading goes out by itself, unless one writes on', async ({
  page,
}) => {
  await signedInPerson(page)
  await page.addInitScript(() => Object.defineProperty(window, 'indexedDB', { value: undefined }))
  const release = await holdBack(page, '/workspaces')
  await page.goto('/en/chat')
  await field(page).fill('Early')
  await field(page).press('Enter')
  await expect(page.getByRole('button', { name: 'Send' })).toBeDisabled()
  await field(page).press('!')
  await expect(page.getByRole('button', { name: 'Send' })).toBeEnabled()
  await field(page).press('Enter')
  release()
  await expect(messages(page).first()).toContainText('Early!')
  await expect(field(page)).toHaveText('')
})

test('a phone that ends the hidden page without a word takes no unsent message along', async ({ page }) => {
  await openConversation(page)
  await page.context().setOffline(true)
  await field(page).fill('Written underground')
  await field(page).press('Enter')
  await expect(messages(page).getByRole('alert')).toBeVisible()
  const copy = await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
    document.dispatchEvent(new Event('visibilitychange'))
    return { ...sessionStorage }
  })
  await page.context().setOffline(false)
  // The first page stays open, since closing it would save the message in another way.
  const next = await page.context().newPage()
  await next.addInitScript((stored) => Object.assign(sessionStorage, stored), copy)
  await next.goto(page.url())
  await expect(field(next)).toHaveText('Written underground')
})

test('short fields keep what is typed over a reload, and a refused name can be tried again', async ({
  page,
}) => {
  const { email } = await openConversation(page)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const name = page.getByRole('textbox', { name: 'Name' })
  const trait = page.getByLabel('The assistant’s traits')
  await button('Folders').click()
  await button('New folder').click()
  await name.fill('Kitchen')
  await page.goto('/en/chat#settings/instructions')
  await trait.fill('Patient with beg')
  await page.reload()
  await expect(trait).toHaveValue('Patient with beg')
  await page.keyboard.press('Escape')
  await button('New folder').click()
  await expect(name).toHaveValue('Kitchen')

  await playMishap({ operation: 'updateConversation', email, refuse: { status: 503, code: 'BUSY' } })
  await row(page, 'Conversation 2').hover()
  await row(page, 'Conversation 2').getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Rename' }).click()
  await page.getByRole('textbox', { name: 'Rename' }).fill('Blue sky')
  await page.keyboard.press('Enter')
  await button('Try again').click()
  await expect(page.getByRole('button', { name: 'Try again' })).toBeHidden()
  await page.reload()
  await expect(row(page, 'Blue sky')).toBeVisible()
})
