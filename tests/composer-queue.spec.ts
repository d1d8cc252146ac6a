import { addColleague, apiOf, holdBack, playMishap, signedInPerson } from './localService'
import { button, expect, type Page, test } from './test'
import {
  ask,
  askInVain,
  field,
  keptTexts,
  messages,
  newChat,
  openConversation,
  openNewChat,
  pickModel,
  queue,
  row,
} from './writing'

const questions = (page: Page) =>
  page.locator('[data-message-id] .message-text').filter({ hasText: /^(first|second|third)/ })

test('questions asked while an answer runs wait their turn, and can be taken back', async ({ page }) => {
  await openNewChat(page)
  await ask(page, 'first demo:slow')
  await expect(page.getByRole('button', { name: 'Stop the answer' })).toBeVisible()
  await field(page).fill('second')
  // The second click hits “Stop the answer”.
  await button(page, 'Send').dblclick()
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') })
  await expect(page.locator('[data-slot=attachment][data-state=ready]')).toHaveCount(1)
  await ask(page, 'third')
  await expect(queue(page)).toHaveCount(2)

  await field(page).fill('already typed')
  await queue(page).filter({ hasText: 'third' }).getByRole('button', { name: 'Edit' }).click()
  await expect(queue(page)).toHaveCount(1)
  await expect(keptTexts(page)).toContainText('already typed')
  await expect(field(page)).toHaveText('third')
  await expect(page.locator('[data-slot=attachment]')).toContainText('plan.pdf')

  await field(page).fill('')
  await page.getByRole('button', { name: 'Stop the answer' }).click()
  await expect(queue(page)).toHaveCount(0)
  await expect(questions(page).last()).toContainText('second')
})

test('questions that wait in two windows are asked one after the other', async ({ page, context }) => {
  await openNewChat(page)
  await ask(page, 'first demo:slow')
  await expect(page).toHaveURL(/\/chat\/[0-9a-f-]{36}$/)
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(other.getByRole('button', { name: 'Stop the answer' })).toBeVisible()
  await ask(page, 'second')
  await ask(other, 'third')
  await expect(queue(other)).toHaveCount(2)
  await page.getByRole('button', { name: 'Stop the answer' }).click()
  for (const window of [page, other]) {
    await expect(questions(window).filter({ hasText: 'second' })).toBeVisible()
    await expect(questions(window).filter({ hasText: 'third' })).toBeVisible({ timeout: 20_000 })
  }
})

test('a queued question that a suspended window stores once more is not sent again', async ({
  page,
  context,
}) => {
  await openConversation(page)
  const suspended = await context.newPage()
  await suspended.goto('/download')
  await ask(page, 'first demo:slow')
  await ask(page, 'second')
  await expect(queue(page)).toHaveCount(1)
  const queued = () =>
    suspended.evaluate(() => Object.entries(localStorage).find(([key]) => /unsent:.+:text:/.test(key)))
  const [key, text] = (await queued())!
  await button(page, 'Stop the answer').click()
  await expect(questions(page).filter({ hasText: 'second' })).toBeVisible()
  await expect.poll(queued).toBeUndefined()
  await suspended.evaluate(([key, text]) => localStorage.setItem(key, text), [key, text] as const)
  await expect.poll(queued).toBeUndefined()
  await expect(queue(page)).toHaveCount(0)
  await expect(questions(page)).toHaveCount(2)
})

test('a comment written before a new conversation has its id goes into that conversation', async ({
  page,
}) => {
  const person = await signedInPerson(page)
  await addColleague(person)
  await page.goto('/en/chat')
  await expect(field(page)).toBeFocused()
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse })
  const release = await holdBack(page, '/messages/ask')
  await ask(page, 'first')
  await page.getByRole('switch', { name: 'Ask a model' }).click()
  await ask(page, 'second')
  await expect(queue(page)).toHaveCount(1)
  release()
  await button(page, 'Send now').click()
  await ask(page, 'third')
  await expect(queue(page)).toHaveCount(2)
  await expect(page.getByText('They will be sent after the first message', { exact: true })).toBeVisible()
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(questions(page)).toHaveText([/first/, /second/, /third/], { timeout: 20_000 })
  await expect(page.getByRole('img', { name: 'A comment for members; no model answers it' })).toHaveCount(2)
})

test('queued questions whose models may no longer answer go out with the next model, in their turn', async ({
  page,
}) => {
  await openNewChat(page)
  const pick = async (name: string) => {
    await page.getByRole('button', { name: /^Choose a model/ }).click()
    await page.getByRole('button', { name, exact: true }).click()
  }
  await pick('Cedar Pro')
  await ask(page, 'first demo:slow')
  const stop = page.getByRole('button', { name: 'Stop the answer' })
  await expect(stop).toBeVisible()
  await ask(page, 'second')
  await pick('Dogwood 70B')
  await ask(page, 'third')

  const api = apiOf(page)
  const [workspace] = await api.getAllWorkspaces()
  const elm = (await api.getAllModelsHttp()).find(({ displayName }) => displayName === 'Elm Chat')!
  await api.updateWorkspace(workspace!.id, { whiteList: [elm.id] })
  await expect(page.getByText('Dogwood 70B isn’t allowed')).toBeVisible()
  await stop.click()
  await expect(
    page.getByText('Not sent. Choose another model, or edit the first one', { exact: true }),
  ).toBeVisible()
  await expect(queue(page)).toHaveCount(2)
  await pick('Elm Chat')
  await expect(questions(page)).toHaveText([/first/, /second/, /third/], { timeout: 20_000 })
})

test('a queued question keeps its files when only the model that it mentions takes them', async ({
  page,
}) => {
  await openNewChat(page)
  await page.getByRole('button', { name: /^Choose a model/ }).click()
  await page.getByRole('button', { name: 'Dogwood 70B', exact: true }).click()
  await ask(page, 'first demo:slow')
  await expect(page.getByRole('button', { name: 'Stop the answer' })).toBeVisible()
  await field(page).pressSequentially('second @alder')
  await page
    .getByRole('option', { name: /Alder 4/ })
    .first()
    .click()
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') })
  await expect(page.locator('[data-slot=attachment][data-state=ready]')).toHaveCount(1)
  await field(page).press('Enter')
  await queue(page).getByRole('button', { name: 'Edit' }).click()
  await expect(field(page)).toContainText('second')
  await expect(page.locator('[data-slot=attachment]')).toContainText('plan.pdf')
})

test('a queue outlives the crash of its tab, and then waits to be sent', async ({ page, context }) => {
  const person = await openConversation(page)
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse })
  await ask(page, 'refused')
  await expect(messages(page).getByRole('alert')).toBeVisible()
  await ask(page, 'first demo:slow')
  await expect(button(page, 'Stop the answer')).toBeVisible()
  await ask(page, 'second')
  await expect(queue(page)).toHaveCount(1)
  const next = await context.newPage()
  const session = await context.newCDPSession(page)
  void session.send('Page.crash').catch(() => {})
  await page.waitForEvent('crash')

  await next.goto(`/en/chat/${person.conversationId}`)
  await expect(queue(next)).toContainText('second')
  await expect(messages(next).filter({ hasText: 'refused' }).getByRole('alert')).toBeVisible()
  await button(next, 'Stop the answer').click()
  await expect(button(next, 'Stop the answer')).toBeHidden()
  await expect(queue(next)).toHaveCount(1)
  await queue(next).getByRole('button', { name: 'Send now' }).click()
  await expect(queue(next)).toHaveCount(0)
  await expect(questions(next).last()).toContainText('second')
})

test('a queued question is answered by the model for which it was written', async ({ page }) => {
  await openConversation(page)
  await pickModel(page, 'Cedar Pro')
  await ask(page, 'first demo:slow')
  const stop = button(page, 'Stop the answer')
  await expect(stop).toBeVisible()
  await ask(page, 'second')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(queue(page)).toHaveCount(0)
  await pickModel(page, 'Elm Chat')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(queue(page)).toHaveCount(1)
  await stop.click()
  await expect(questions(page).last()).toContainText('second')
  await expect(messages(page).last()).toContainText('Cedar Pro')
})

test('the queue waits when the question before it is refused', async ({ page }) => {
  const person = await openConversation(page)
  await ask(page, 'first demo:slow')
  await expect(button(page, 'Stop the answer')).toBeVisible()
  await ask(page, 'second')
  await ask(page, 'third')
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse })
  await button(page, 'Stop the answer').click()
  await expect(messages(page).getByRole('alert')).toBeVisible()
  await expect(queue(page)).toContainText('third')
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(6)
  await expect(queue(page)).toContainText('third')
})

test('what follows a refused first question begins a conversation of its own', async ({ page }) => {
  const person = await openNewChat(page)
  await askInVain(page, person, 'first')
  await ask(page, 'second')
  await expect(questions(page)).toHaveText([/second/])
  await expect(row(page, 'first')).toBeVisible()

  await newChat(page)
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse, delay: 2000 })
  await ask(page, 'first again')
  await ask(page, 'third')
  await expect(page.getByText('They will be sent after the first message', { exact: true })).toBeVisible()
  await expect(messages(page).getByRole('alert')).toBeVisible()
  await button(page, 'Send now').click()
  await expect(questions(page)).toHaveText([/third/])
  await expect(queue(page)).toHaveCount(0)
})
