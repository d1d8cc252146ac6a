import { cutSockets, holdBack, playMishap, signedInPerson } from './localService'
import { expect, type Page, test } from './test'
import { messages } from './writing'

/** Every test asks the question that makes the service answer as it needs. */
const QUESTION = 'Why is the sky blue?'

const answer = (page: Page) => messages(page).last()
const stopButton = (page: Page) => page.getByRole('button', { name: 'Stop' })

async function openChat(page: Page) {
  const person = await signedInPerson(page)
  await page.goto('/en/chat')
  return person
}

async function ask(page: Page, text: string) {
  const composer = page.getByRole('textbox')
  await composer.fill(text)
  // Nothing can be sent before the workspace is there; the text then stays.
  await expect(async () => {
    await composer.press('Enter')
    await expect(composer).toHaveText('', { timeout: 500 })
  }).toPass()
}

/** What the answer says, without the names and buttons around it. */
const wordsOf = async (page: Page) =>
  (await answer(page).locator('.chat-markdown').getByRole('paragraph').allInnerTexts()).join('\n').trim()

/** Waits until the answer has grown by a word, and gives what can be read of it. */
async function readOn(page: Page, before = '') {
  await expect
    .poll(async () => (await wordsOf(page)).length, { timeout: 20_000 })
    .toBeGreaterThan(before.length + 5)
  return wordsOf(page)
}

test('a question shows at once, in a row that stays when the service names the conversation', async ({
  page,
}) => {
  await openChat(page)
  const historyLength = await page.evaluate(() => history.length)
  const letGo = await holdBack(page, '/messages/ask')
  await ask(page, QUESTION)
  const question = messages(page).first()
  await expect(question).toContainText(QUESTION)
  await expect(page.getByRole('textbox')).toHaveText('')
  await expect(page).toHaveURL(/\/chat\/local-conversation/)
  await question.evaluate((row) => Object.assign(row, { isFirstRow: true }))
  letGo()

  await expect(page).toHaveURL(/\/chat\/[0-9a-f-]{36}$/)
  await expect(stopButton(page)).toBeVisible()
  await expect(stopButton(page)).toBeHidden({ timeout: 20_000 })
  expect(await question.evaluate((row) => 'isFirstRow' in row)).toBe(true)
  expect(await page.evaluate(() => history.length)).toBe(historyLength)
})

test('a first question gets its address while texts for other parts still load', async ({ page }) => {
  await signedInPerson(page)
  let isAwaited = false
  // Chunks are named by their hash, so the texts of the update banner are known by their content.
  await page.route('**/assets/*.js', async (route) => {
    const response = await route.fetch()
    if (!(await response.text()).includes('"app-update-now":')) return route.fulfill({ response })
    isAwaited = true
  })
  await page.goto('/en/chat')
  await expect.poll(() => isAwaited).toBe(true)
  await ask(page, QUESTION)
  await expect(page).toHaveURL(/chat\/./)
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('a reload in mid-answer goes on without a gap, and a second window follows', async ({
  page,
  context,
}) => {
  await openChat(page)
  await ask(page, 'demo:slow')
  const before = await readOn(page)
  await page.reload()
  const after = await readOn(page, before)
  expect(after).toContain(before)

  const second = await context.newPage()
  await second.goto(page.url())
  const followed = await readOn(second, after)
  expect(followed).toContain(after)
  await stopButton(second).click()
  await expect(stopButton(page)).toBeHidden()
  await expect(async () => {
    expect(await wordsOf(page)).toBe(await wordsOf(second))
  }).toPass()
})

test('an answer goes on after the connection was cut, and says what it waits for', async ({
  page,
  context,
}) => {
  const { email } = await openChat(page)
  await ask(page, 'demo:slow')
  const before = await readOn(page)
  await context.setOffline(true)
  await expect(answer(page).getByText('The connection is interrupted')).toBeVisible()
  await context.setOffline(false)
  await expect(answer(page).getByText('The connection is interrupted')).toBeHidden()
  await cutSockets(email)
  const after = await readOn(page, before)
  expect(after).toContain(before)
  await stopButton(page).click()
  // It comes after the last word.
  await expect(answer(page).getByRole('button', { name: 'Copy' })).toBeVisible()
  const stopped = await wordsOf(page)
  await page.reload()
  await expect.poll(() => wordsOf(page)).toBe(stopped)
})

test('a refused question stays, says why, and can be sent again', async ({ page }) => {
  const { email } = await openChat(page)
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email, refuse })
  await ask(page, QUESTION)
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(messages(page)).toHaveCount(1)
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(2)
  await expect(page.getByRole('alert')).toBeHidden()
  await expect(messages(page).first()).toContainText(QUESTION)
})
