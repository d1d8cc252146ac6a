import { addColleague, apiOf, cutCalls, playMishap, signedInPerson, signInQuietly } from './localService'
import { serviceUrl, signIn, signOut } from './people'
import { button, devices, expect, type Page, test } from './test'
import {
  ask,
  askInVain,
  attachPicture,
  field,
  keptTexts,
  messages,
  newChat,
  openConversation,
  openNewChat,
  row,
} from './writing'

const alerts = (page: Page) => messages(page).getByRole('alert')
const unsentKeys = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('ombrix:unsent:')))

test('a refused first question keeps its row and files, whatever a colleague begins', async ({
  page,
  browser,
}) => {
  const person = await openNewChat(page)
  const colleague = await addColleague(person)
  await attachPicture(page)
  await askInVain(page, person, 'Translate this text')

  const other = await (await browser.newContext()).newPage()
  await signInQuietly(other, colleague)
  const [workspace] = await apiOf(page).getAllWorkspaces()
  const workspaceId = workspace!.id
  const alike = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'alike' }
  await apiOf(other).createMessageAskingAI({ ...alike, content: 'Translate this text' })
  for (let time = 0; time < 2; time++) {
    await page.reload()
    await expect(row(page, 'Translate this text')).toHaveCount(2)
    await expect(messages(page)).toHaveCount(1)
    await expect(messages(page).getByRole('img').first()).toBeVisible()
    await expect(alerts(page)).toBeVisible()
  }
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(2)
})

test('three refused first questions have a row each, and the composer is empty', async ({ page }) => {
  const person = await openNewChat(page)
  const texts = ['One', 'Two', 'Three']
  for (const text of texts) {
    await askInVain(page, person, text)
    await newChat(page)
    await expect(messages(page)).toHaveCount(0)
  }
  await page.reload()
  for (const text of texts) await expect(row(page, text)).toContainText('Not sent')
  await expect(field(page)).toHaveText('')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a refused answer stays when a colleague writes the same words', async ({ page, browser }) => {
  const person = await openConversation(page)
  const colleague = await addColleague(person)
  await askInVain(page, person, 'Yes, please')
  const other = await (await browser.newContext()).newPage()
  await signInQuietly(other, colleague)
  const { conversationId } = person
  await apiOf(other).createMessage({ conversationId, content: 'Yes, please', trackingId: 'colleague' })
  await expect(messages(page)).toHaveCount(4)
  await page.reload()
  await expect(messages(page)).toHaveCount(4)
  await expect(alerts(page)).toHaveCount(1)
})

/** Sends what stands in the field. It reaches the service only when its page has ended. */
async function sendAndLeave(page: Page, call: string) {
  await page.route(serviceUrl(call), () => {})
  const sent = page.waitForRequest(serviceUrl(call))
  await field(page).press('Enter')
  const request = await sent
  await field(page).fill('Written since')
  await page.goto('about:blank')
  await page.request.post(request.url(), { headers: request.headers(), data: request.postDataJSON() })
  await page.unroute(serviceUrl(call))
}

test('a question that arrives while the page is reloaded shows once, and what was written since waits there', async ({
  page,
}) => {
  const { conversationId } = await openConversation(page)
  await field(page).fill('Asked once\nand no more')
  await sendAndLeave(page, '/messages/ask')
  await page.goto(`/en/chat/${conversationId}`)
  await expect(messages(page)).toHaveCount(4)
  await expect(field(page)).toHaveText('Written since')

  await page.goto('/en/chat')
  await expect(field(page)).toBeFocused()
  await field(page).fill('A new chat')
  await sendAndLeave(page, '/messages/ask')
  await page.goto('/en/chat')
  // Its row gives way to that of the stored conversation, which takes the draft over.
  await expect(row(page, 'A new chat').filter({ hasText: 'Written since' })).toBeVisible()
  await expect(page.locator('[data-conversation-id^="local"]')).toHaveCount(0)
  // By key, since the row moves when an answer elsewhere is complete.
  await row(page, 'A new chat').getByRole('link').press('Enter')
  await expect(field(page)).toHaveText('Written since')
  await expect(messages(page)).toHaveCount(2)
})

test('"Edit" brings a refused question back with its model and Brain, and keeps what stood there', async ({
  page,
}) => {
  const { api, workspaceId, email } = await openConversation(page)
  await api.create({ workspaceId, name: 'Garden' })
  await page.goto('/en/chat')
  await button(page, 'Brain').click()
  await page.getByRole('option', { name: /Garden/ }).click()
  await field(page).pressSequentially('@alder')
  await expect(page.getByRole('option').first()).toContainText('Alder')
  await field(page).press('Enter')
  await page.keyboard.type('When do tomatoes ripen?')
  const asked = await field(page).textContent()
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email, refuse })
  await field(page).press('Enter')
  await expect(alerts(page)).toBeVisible()
  await field(page).fill('And potatoes?')
  await newChat(page)
  await field(page).fill('Something else')
  await row(page, 'When do tomatoes ripen?').getByRole('link').click()
  await messages(page).getByRole('button', { name: 'Edit' }).click()
  await expect(field(page)).toHaveText(asked!)
  await expect(button(page, 'Brains: Garden')).toBeVisible()
  await expect(keptTexts(page).filter({ hasText: 'Something else' })).toBeVisible()
  await expect(row(page, 'When do tomatoes ripen?')).toHaveCount(0)
  const use = (text: string) =>
    keptTexts(page).filter({ hasText: text }).getByRole('button', { name: 'Use it here' }).click()
  await use('Something else')
  await expect(field(page)).toHaveText('Something else')
  await use('When do tomatoes ripen?')
  await field(page).press('Enter')
  await expect(messages(page)).toHaveCount(2)
  await expect(keptTexts(page)).toHaveText([/And potatoes\?/])
})

test.describe('on a phone', () => {
  const { viewport, hasTouch, isMobile, userAgent } = devices['Pixel 7']
  test.use({ viewport, hasTouch, isMobile, userAgent })

  test('one can write at once after "Edit" on a refused first question', async ({ page }) => {
    const { email } = await signedInPerson(page)
    await page.goto('/en/chat')
    await playMishap({ operation: 'createMessageAskingAI', email, refuse: { status: 422, code: 'NO' } })
    await field(page).fill('One')
    await button(page, 'Send').tap()
    await messages(page).getByRole('button', { name: 'Edit' }).tap()
    await expect(field(page)).toBeFocused()
    await page.keyboard.type(' two')
    await expect(field(page)).toHaveText('One two')
  })
})

test('"Delete" takes a refused question away for good, but not what was written after it', async ({
  page,
}) => {
  const person = await openConversation(page)
  await askInVain(page, person, 'Never mind')
  await messages(page).getByRole('button', { name: 'Delete' }).click()
  await expect(messages(page)).toHaveCount(2)
  await page.reload()
  await expect(messages(page)).toHaveCount(2)
  expect(await unsentKeys(page)).toEqual([])

  await newChat(page)
  await askInVain(page, person, 'Never mind')
  await field(page).fill('Written since')
  await messages(page).getByRole('button', { name: 'Delete' }).click()
  await expect(page).toHaveURL(/\/chat$/)
  await expect(field(page)).toHaveText('Written since')
  await page.reload()
  await expect(keptTexts(page)).toContainText('Written since')
  await expect(row(page, 'Never mind')).toHaveCount(0)
})

test('"Edit" on a refused comment writes to the members again, and so does the next text', async ({
  page,
}) => {
  const person = await openConversation(page)
  await addColleague(person)
  await page.reload()
  const asking = page.getByRole('switch', { name: 'Ask a model' })
  await asking.click()
  await playMishap({ operation: 'createMessage', email: person.email, refuse: { status: 422, code: 'NO' } })
  await ask(page, 'Do not tell the client yet')
  await expect(alerts(page)).toBeVisible()
  await asking.click()
  await messages(page)
    .filter({ has: page.getByRole('alert') })
    .getByRole('button', { name: 'Edit' })
    .click()
  await expect(field(page)).toHaveText('Do not tell the client yet')
  await expect(asking).not.toBeChecked()

  await field(page).press('Enter')
  await expect(alerts(page)).toHaveCount(0)
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(asking).toBeChecked()
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(asking).not.toBeChecked()

  // Nor does it become a question to a model when nobody else is left.
  const { members } = await person.api.getWorkspaceById(person.workspaceId)
  const memberIds = members.filter(({ userId }) => userId !== person.uid).map(({ id }) => id)
  await person.api.removeWorkspaceMembers(person.workspaceId, { memberIds })
  await expect(page.getByRole('region', { name: 'Workspace' })).toContainText('1 person')
  await expect(asking).not.toBeChecked()
})

test('a question that meets an ended session waits in its row', async ({ page }) => {
  const person = await openConversation(page)
  await page.context().clearCookies({ name: /zorvan/ })
  const refuse = { status: 401, code: 'UNAUTHORIZED' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse, times: 2 })
  await ask(page, 'Still there?')
  await expect(page).toHaveURL(/sign-in/)
  await signIn(page, person)
  await expect(messages(page).filter({ hasText: 'Still there?' })).toHaveCount(1)
  await expect(alerts(page)).toBeVisible()
  expect(await page.getByText('The message was not sent').count()).toBe(1)
  await expect(field(page)).toHaveText('')
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(4)
})

test('nothing unsent is left for the next person, nor after a sign-out', async ({ page }) => {
  const person = await openConversation(page)
  await askInVain(page, person, 'A secret')
  await page.context().clearCookies({ name: /zorvan/ })
  await signedInPerson(page, 'Omid')
  await page.goto('/en/chat')
  await expect(field(page)).toBeFocused()
  await expect.poll(() => unsentKeys(page)).toEqual([])

  await signInQuietly(page, person)
  await page.goto(`/en/chat/${person.conversationId}`)
  await expect(messages(page)).toHaveCount(2)
  await askInVain(page, person, 'Another secret')
  expect(await unsentKeys(page)).toHaveLength(1)
  await signOut(page, { unsent: 1 })
  await expect.poll(() => unsentKeys(page)).toEqual([])
})

test('a refused question shows in every window, and is deleted from all', async ({ page, context }) => {
  const person = await openConversation(page)
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(messages(other)).toHaveCount(2)
  await askInVain(page, person, 'In both')
  await expect(alerts(other)).toBeVisible()
  await messages(other).getByRole('button', { name: 'Delete' }).click()
  for (const window of [page, other]) await expect(messages(window)).toHaveCount(2)

  const refuse = { status: 504, code: 'NO_ANSWER' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse })
  await ask(page, 'Perhaps it arrived')
  await expect(alerts(other)).toBeVisible()
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Try again' }).click()
  for (const window of [page, other]) await expect(messages(window)).toHaveCount(4)
})

test('with a full storage a refused question lives as long as its window, which asks before it closes', async ({
  page,
}) => {
  const person = await openConversation(page)
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await askInVain(page, person, 'Only in memory')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(messages(page)).toHaveCount(0)
  expect(await page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(
    false,
  )
  await row(page, 'Conversation 1').getByRole('link').click()
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(4)
})

test('of two equal comments the one that never arrived is not taken for the other', async ({ page }) => {
  const person = await openConversation(page)
  await addColleague(person)
  await page.reload()
  await page.getByRole('switch', { name: 'Ask a model' }).click()
  await ask(page, 'ok')
  await expect(messages(page)).toHaveCount(3)
  const line = await cutCalls(page, /\/messages$/)
  await ask(page, 'ok')
  await expect(alerts(page)).toContainText('may not have arrived')
  await line.mend()
  await page.reload()
  await expect(messages(page)).toHaveCount(4)
  await expect(alerts(page)).toContainText('may not have arrived')
})
