import { addColleague, apiOf, holdBack, playMishap, signedInPerson, signInQuietly } from './localService'
import { serviceUrl, signIn } from './people'
import { button, expect, type Page, test } from './test'
import {
  ask,
  askInVain,
  field,
  files,
  keptTexts,
  messages,
  newChat,
  openConversation,
  PICTURE,
  row,
  storedDrafts,
} from './writing'

const pencil = (page: Page, text: string) =>
  messages(page).filter({ hasText: text }).getByRole('button', { name: 'Edit' })

async function correctFirst(page: Page) {
  await field(page).press('ArrowUp')
  await expect(field(page)).toContainText('Message 1.')
}

test('a correction waits with its question: for another pencil, another conversation and a reload', async ({
  page,
}) => {
  await openConversation(page)
  await ask(page, 'The second question')
  await expect(messages(page)).toHaveCount(4)
  await expect(pencil(page, 'The second question')).toBeAttached()
  await field(page).fill('A draft')
  await pencil(page, 'The second question').click()
  await expect(field(page)).toHaveText('The second question')
  await field(page).fill('A better second question')
  await pencil(page, 'Message 1.').click()
  await expect(field(page)).toContainText('Message 1.')
  const question = messages(page).filter({ hasText: 'The second question' }).first()
  await expect(question).toContainText('Draft:A better second question')
  await button(page, 'Add files').hover()
  await expect(page.locator('.ui-tooltip')).toBeVisible()
  await field(page).press('Escape')
  await expect(field(page)).toHaveText('A draft')
  await pencil(page, 'The second question').click()
  await expect(field(page)).toHaveText('A better second question')

  await newChat(page)
  await expect(field(page)).toHaveText('')
  await field(page).fill('Something else')
  await expect(row(page, 'Conversation 1')).toContainText('Draft:A better second question')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('A better second question')
  await page.reload()
  await expect(field(page)).toHaveText('A better second question')
  // As Safari reports one that ends a composition.
  await field(page).dispatchEvent('keydown', { key: 'Escape', keyCode: 229 })
  await expect(field(page)).toHaveText('A better second question')
  await field(page).press('Escape')
  await expect(field(page)).toHaveText('A draft')
  await page.reload()
  await expect(field(page)).toHaveText('A draft')
})

test('a correction that a closed window has left opens with its conversation', async ({ page, context }) => {
  await openConversation(page)
  await correctFirst(page)
  await field(page).fill('A better question')
  await expect.poll(() => storedDrafts(page)).toContain('A better question')
  const [other, address] = [await context.newPage(), page.url()]
  await page.close()
  await other.goto('/en/chat')
  await expect(field(other)).toHaveText('')
  await other.goto(address)
  await expect(field(other)).toHaveText('A better question')
})

test('an upload into a correction goes on while one looks elsewhere', async ({ page }) => {
  await openConversation(page)
  await correctFirst(page)
  const release = await holdBack(page, '/assets')
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await newChat(page)
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(0)
  release()
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toContainText('Message 1.')
  await expect(files(page)).toHaveCount(1)
})

test('a question to be corrected stays while another window writes', async ({ page, context }) => {
  await openConversation(page)
  const other = await context.newPage()
  await other.goto('/en/chat')
  await correctFirst(page)
  await field(other).fill('Something else')
  await expect.poll(() => storedDrafts(page)).toContain('Something else')
  await field(page).press('End')
  await field(page).pressSequentially(' Please!')
  await expect(field(page)).toContainText(/Message 1\..* Please!/)
})

test('a refused correction is being edited again, and Escape brings the draft back', async ({ page }) => {
  const { email } = await openConversation(page)
  await field(page).fill('')
  await correctFirst(page)
  await field(page).fill('Better words')
  const refuse = { status: 422, code: 'MESSAGE_TOO_LONG' }
  await playMishap({ operation: 'regenerateMessage', email, refuse })
  const refusal = page.waitForResponse(serviceUrl('/messages/regenerate'))
  await field(page).press('Enter')
  await refusal
  await expect(messages(page).first()).toContainText('Message 1.')
  await expect(field(page)).toHaveText('Better words')
  await ask(page, 'Still better words')
  await expect(messages(page).first()).toContainText('Still better words')
  await expect(field(page)).toHaveText('')
  await page.reload()
  await expect(messages(page)).toHaveCount(2)
  await expect(field(page)).toHaveText('')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a correction sent while the models load asks the model that has answered', async ({ page }) => {
  await signedInPerson(page)
  const api = apiOf(page)
  const [workspace] = await api.getAllWorkspaces()
  const place = { workspaceId: workspace!.id, conversationId: null, folderId: null }
  const question = { content: 'Message 1.', askFrom: 'cedar-pro', trackingId: 'first' }
  const { conversation } = await api.createMessageAskingAI({ ...place, ...question })
  const release = await holdBack(page, '/catalogue')
  await page.goto(`/en/chat/${conversation.id}`)
  await expect(pencil(page, 'Message 1.')).toBeAttached()
  await correctFirst(page)
  await field(page).fill('Better words')
  const sent = page.waitForRequest(serviceUrl('/messages/regenerate'))
  await field(page).press('Enter')
  release()
  expect((await sent).postDataJSON()).toMatchObject({ content: 'Better words', askFrom: 'cedar-pro' })
})

test('sending a correction twice does not send the draft that comes back', async ({ page }) => {
  await openConversation(page)
  await field(page).fill('A draft')
  const send = button(page, 'Send')
  const waysToSendTwice = {
    'two Enters': () => Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')]),
    'a double click': () => send.dblclick(),
    'two presses by a screen reader': async () => {
      await send.dispatchEvent('click')
      await send.dispatchEvent('click')
    },
  }
  for (const [way, sendTwice] of Object.entries(waysToSendTwice)) {
    await messages(page).first().getByRole('button', { name: 'Edit' }).click()
    await expect(field(page)).not.toHaveText('A draft')
    await field(page).fill(`Sent by ${way}`)
    await sendTwice()
    await expect(field(page)).toHaveText('A draft')
    await expect(messages(page).first()).toContainText(`Sent by ${way}`)
    await expect(messages(page)).toHaveCount(2)
    await expect(field(page)).toHaveText('A draft')
  }
})

test('a colleague’s comment that the page has not heard of is not deleted unasked', async ({
  page,
  browser,
}) => {
  await page.routeWebSocket(/socket\.io/, (socket) => socket.close())
  const person = await openConversation(page)
  const { conversationId } = person
  const other = await browser.newPage()
  await signInQuietly(other, await addColleague(person))
  await apiOf(other).createMessage({ conversationId, content: 'Keep this', trackingId: 'comment' })
  await field(page).fill('A draft')
  await pencil(page, 'Message 1.').click()
  await expect(field(page)).toContainText('Message 1.')
  await ask(page, 'Better words')
  await expect(page.getByText('New messages have come')).toBeVisible()
  await expect(messages(page).last()).toContainText('Keep this')
  await expect(field(page)).toHaveText('Better words')

  await ask(page, 'Still better words')
  await expect(page.getByRole('alertdialog')).toContainText('1 message that follows')
  await expect(page.getByRole('alertdialog')).toContainText('Written by others: 1')
  await button(page, 'Delete and ask again').focus()
  // The second one isn't for the draft that comes back.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await expect(messages(page).first()).toContainText('Still better words')
  await expect(field(page)).toHaveText('A draft')
  await expect(messages(page)).toHaveCount(2)
})

test('a correction that meets an ended session is being edited again', async ({ page }) => {
  const person = await openConversation(page)
  await correctFirst(page)
  await page.context().clearCookies({ name: /zorvan/ })
  const refuse = { status: 401, code: 'UNAUTHORIZED' }
  await playMishap({ operation: 'regenerateMessage', email: person.email, refuse, times: 2 })
  await ask(page, 'Still there?')
  await expect(page).toHaveURL(/sign-in/)
  await signIn(page, person)
  await expect(field(page).getByRole('paragraph')).toHaveText(['Still there?'])
})

test('a correction that arrives while the page is reloaded does not come back', async ({ page }) => {
  const { conversationId } = await openConversation(page)
  await correctFirst(page)
  await field(page).fill('A better question')
  await page.route(serviceUrl('/messages/regenerate'), () => {})
  const sent = page.waitForRequest(serviceUrl('/messages/regenerate'))
  await field(page).press('Enter')
  const request = await sent
  await field(page).fill('Written since')
  await page.goto('about:blank')
  await page.request.post(request.url(), { headers: request.headers(), data: request.postDataJSON() })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(messages(page).first()).toContainText('A better question')
  await expect(field(page)).toHaveText('Written since')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a refused correction waits with its question while something else is written', async ({ page }) => {
  const { email } = await openConversation(page)
  await correctFirst(page)
  await field(page).fill('Better words')
  const refuse = { status: 422, code: 'MESSAGE_TOO_LONG' }
  await playMishap({ operation: 'regenerateMessage', email, refuse, delay: 1000 })
  const refusal = page.waitForResponse(serviceUrl('/messages/regenerate'))
  await field(page).press('Enter')
  await expect(field(page)).toHaveText('')
  await field(page).pressSequentially('My next question', { delay: 20 })
  await refusal
  await expect(messages(page).first()).toContainText('Message 1.')
  await expect(field(page)).toHaveText('My next question')
  await page.reload()
  await expect(field(page)).toHaveText('Better words')
})

test('a correction whose question is deleted elsewhere stays, and is sent only if its writer wants it', async ({
  page,
}) => {
  const { api, conversationId, workspaceId } = await openConversation(page)
  await correctFirst(page)
  await field(page).fill('A better question')
  const { messages: stored } = await api.getMessages(workspaceId, conversationId, { limit: 2 })
  await api.deleteMessage(stored[0]!.id)
  await button(page, 'Use it here').click()
  await expect(field(page)).toHaveText('A better question')
  await field(page).press('Enter')
  await expect(messages(page).filter({ hasText: 'A better question' })).toHaveCount(1)
})

test('a kept text that is used during a correction replaces no question', async ({ page }) => {
  const person = await openConversation(page)
  await askInVain(page, person, 'Refused')
  await field(page).fill('Set aside')
  await button(page, 'Edit').last().click()
  await expect(field(page)).toHaveText('Refused')
  await pencil(page, 'Message 1.').click()
  await expect(field(page)).toContainText('Message 1.')
  await keptTexts(page).getByRole('button', { name: 'Use it here' }).click()
  await field(page).press('ControlOrMeta+z')
  await expect(field(page)).toHaveText('Set aside')
  await field(page).press('Enter')
  await expect(messages(page).filter({ hasText: 'Set aside' })).toHaveCount(1)
  await expect(messages(page).first()).toContainText('Message 1.')
  await expect(field(page)).toHaveText('')
})
