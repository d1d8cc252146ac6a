import { apiOf, holdBack, playMishap, signedInPerson } from './localService'
import { type BrowserContext, button, expect, type Page, test } from './test'
import { attachPicture, field, messages, row } from './writing'

const COUNCIL = '/laboratory/council'
const NEW = new RegExp(`${COUNCIL}$`)
const A_RUN = { timeout: 40_000 }
const REFUSAL = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }

async function openCouncil(page: Page) {
  const person = await signedInPerson(page)
  await page.goto(`/en${COUNCIL}`)
  await button(page, 'Get started').click()
  await expect(field(page)).toBeFocused()
  return person
}

async function openWindow(context: BrowserContext) {
  const page = await context.newPage()
  await page.goto(`/en${COUNCIL}`)
  await expect(field(page)).toBeFocused()
  return page
}

async function ask(page: Page, text: string) {
  await field(page).fill(text)
  await expect(button(page, 'Send')).toBeEnabled(A_RUN)
  await field(page).press('Enter')
  await expect(field(page)).toHaveText('')
}

async function askAndWait(page: Page, text: string) {
  await ask(page, text)
  await expect(messages(page).last()).toContainText('Council deliberation', A_RUN)
  await expect(row(page, text)).toBeVisible()
}

/** Of the only conversation, once nothing runs in it. */
async function storedMessages(page: Page) {
  const api = apiOf(page)
  const all = { page: 1, limit: 20 }
  const [conversation] = (await api.getCouncilConversations(all)).conversations
  if (conversation?.status !== 'IDLE') return 0
  return (await api.getCouncilConversationMessages(conversation.id, all)).messages.length
}

const refuse = ({ email }: { email: string }) =>
  playMishap({ operation: 'askCouncil', email, refuse: REFUSAL })

test('a follow-up that arrives while one looks at the chat stands once, and the next one can be sent', async ({
  page,
}) => {
  test.slow()
  await openCouncil(page)
  await askAndWait(page, 'Tea or coffee?')
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'With milk?')
  await expect(messages(page)).toHaveCount(3)
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await expect(button(page, 'New chat')).toBeVisible()
  release()
  await expect.poll(() => storedMessages(page), A_RUN).toBe(4)
  await page.goBack()
  await expect(messages(page).last()).toContainText('Council deliberation')
  await expect(messages(page)).toHaveCount(4)
  await ask(page, 'And sugar?')
  await expect(messages(page).nth(4)).toContainText('And sugar?')
})

test('a first question on its way neither shows up in another window nor leads it away', async ({
  page,
  context,
}) => {
  await openCouncil(page)
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  await expect(messages(page)).toHaveCount(1)
  const other = await openWindow(context)
  await field(other).fill('Something else')
  await expect(messages(other)).toHaveCount(0)
  release()
  await expect(messages(page).nth(1)).toContainText('Council deliberation', A_RUN)
  await expect(row(other, 'Tea or coffee?')).toBeVisible()
  await expect(other).toHaveURL(NEW)
  await expect(messages(other)).toHaveCount(0)
  await expect(field(other)).toHaveText('Something else')
})

test('a refused first question stays where it is while another window begins a conversation', async ({
  page,
  context,
}) => {
  const person = await openCouncil(page)
  await refuse(person)
  await ask(page, 'Tea or coffee?')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(page).not.toHaveURL(NEW)
  const address = page.url()
  const other = await openWindow(context)
  await expect(page.locator('[data-sonner-toast]')).toHaveCount(0)
  await askAndWait(other, 'Bread or cake?')
  await expect(row(page, 'Bread or cake?')).toBeVisible()
  await expect(page).toHaveURL(address)
  await expect(messages(page)).toHaveCount(1)
  await expect(messages(page)).toContainText('Tea or coffee?')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(messages(other)).toHaveCount(2)
})

test('a refused first question is in sight after the page has loaded at an older conversation', async ({
  page,
}) => {
  const person = await openCouncil(page)
  await askAndWait(page, 'Bread or cake?')
  const older = page.url()
  await button(page, 'New Council').click()
  await expect(messages(page)).toHaveCount(0)
  await refuse(person)
  await ask(page, 'Tea or coffee?')
  await expect(page.getByRole('alert')).toBeVisible()
  await page.goto(older)
  await expect(messages(page)).toHaveCount(2)
  await button(page, 'New Council').click()
  await expect(page).toHaveURL(NEW)
  await expect(page.getByText('Tea or coffee?').first()).toBeVisible()
})

test('a first question that is refused while one looks at the chat says so, and leads back', async ({
  page,
}) => {
  const person = await openCouncil(page)
  await refuse(person)
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await expect(button(page, 'New chat')).toBeVisible()
  release()
  const notice = page.locator('[data-sonner-toast]', { hasText: 'The message was not sent' })
  await notice.getByRole('button', { name: 'Open' }).click()
  await expect(messages(page)).toContainText('Tea or coffee?')
  await expect(messages(page).getByRole('alert')).toBeVisible()
})

test('a question that was not sent shows its attachments', async ({ page }) => {
  const person = await openCouncil(page)
  await refuse(person)
  await attachPicture(page)
  await ask(page, 'What is in this picture?')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(messages(page).getByRole('img', { name: 'plan.png' })).toBeVisible()
})

test('a follow-up that was refused while another answer ran is not sent by itself', async ({ page }) => {
  const { email } = await openCouncil(page)
  await askAndWait(page, 'Tea or coffee?')
  await expect.poll(() => storedMessages(page), A_RUN).toBe(2)
  await playMishap({ operation: 'askCouncil', email, refuse: { status: 409, code: 'CONVERSATION_IS_BUSY' } })
  await ask(page, 'With milk?')
  await messages(page).last().getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(4)
})

test('Back leads to a first question, on its way or arrived since', async ({ page }) => {
  test.slow()
  await openCouncil(page)
  await askAndWait(page, 'Bread or cake?')
  await button(page, 'New Council').click()
  await expect(messages(page)).toHaveCount(0)
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  await expect(messages(page)).toHaveCount(1)
  await row(page, 'Bread or cake?').getByRole('link').click()
  await expect(messages(page)).toHaveCount(2)
  await page.goBack()
  await expect(messages(page)).toHaveText([/Tea or coffee\?/])
  await page.goForward()
  await expect(messages(page)).toHaveCount(2)
  release()
  await expect(row(page, 'Tea or coffee?').getByRole('link')).not.toHaveAttribute('href', /local-/)
  await page.reload()
  await expect(messages(page)).toHaveCount(2)
  await page.goBack()
  await expect(messages(page).first()).toContainText('Tea or coffee?')
})

test('a first question sent while the page loads opens its conversation also without events', async ({
  page,
}) => {
  await openCouncil(page)
  await page.routeWebSocket(/.*/, () => {})
  const release = await holdBack(page, /\/council\/conversations/)
  await page.reload()
  await expect(page.getByText('Quick perspectives')).toBeVisible()
  await field(page).fill('Tea or coffee?')
  await field(page).press('Enter')
  await expect(field(page)).toHaveText('Tea or coffee?')
  release()
  await expect(page).toHaveURL(/council\/(?!local-).+/, A_RUN)
  await expect(messages(page)).toHaveCount(2)
})

test('the list shows that an answer has ended, also if no event tells it', async ({ page }) => {
  await page.routeWebSocket(/socket\.io/, (socket) => {
    const service = socket.connectToServer()
    service.onMessage((message) => message.includes('"IDLE"') || socket.send(message))
  })
  await openCouncil(page)
  await ask(page, 'Tea or coffee?')
  await expect(row(page, 'Tea or coffee?').getByRole('button')).toBeVisible(A_RUN)
})
