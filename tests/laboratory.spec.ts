import { apiOf, cutCalls, cutSockets, holdBack, playMishap, signedInPerson } from './localService'
import { signIn } from './people'
import { button, expect, type Page, test } from './test'
import { textsOf } from './texts'
import { keptTexts, messages } from './writing'

const COUNCIL = '/laboratory/council'
const RESEARCH = '/laboratory/agentic-research'
const A_RUN = { timeout: 40_000 }
/** The address of a conversation that the service knows. */
const begunIn = (path: string) => new RegExp(`${path}/(?!local-).+`)

const conversationRow = (page: Page, title: string) =>
  page.locator('[data-conversation-id]').getByRole('link', { name: title })
const composer = (page: Page) => page.locator('.composer-text')

async function openLab(page: Page, path: string) {
  const person = await signedInPerson(page)
  await page.goto(`/en${path}`)
  await button(page, 'Get started').click()
  await expect(button(page, /members|Quick perspectives|Alder 4/)).toBeVisible()
  return person
}

async function ask(page: Page, text: string) {
  await composer(page).fill(text)
  await expect(button(page, 'Send')).toBeEnabled(A_RUN)
  await composer(page).press('Enter')
}

async function choosePreset(page: Page, name: string) {
  await button(page, /^Council presets/).click()
  await page.getByRole('list', { name: 'Council presets' }).getByRole('button', { name }).click()
}

test('from the showcase to a verdict, a stopped follow-up, and the row menu', async ({ page }) => {
  test.slow()
  await signedInPerson(page)
  await page.goto('/en/chat')
  await button(page, /^Laboratory/).click()
  await button(page, /^Canvas/).click()
  await expect(page.getByRole('dialog').getByRole('link')).toHaveCount(0)
  await button(page, 'All experiments').click()
  await button(page, /^Council/).click()
  await page.getByRole('link', { name: 'Start a Council' }).click()
  await expect(button(page, 'Get started')).toBeFocused()
  await page.getByRole('link', { name: 'Later' }).click()
  // Now the page is there before the dialog has gone.
  await button(page, /^Laboratory/).click()
  await expect(page.getByRole('dialog').getByRole('heading')).toHaveText(['Laboratory'])
  await button(page, /^Council/).click()
  await page.getByRole('link', { name: 'Start a Council' }).click()
  await expect(button(page, 'Get started')).toBeFocused()
  await button(page, 'Get started').click()

  // The list has no search field. What is typed there neither chooses a preset nor goes out as a question.
  await button(page, /^Council presets/).click()
  await page.keyboard.type('growth plan')
  await page.keyboard.press('Enter')
  await page
    .getByRole('list', { name: 'Council presets' })
    .getByRole('button', { name: 'Critical debate' })
    .click()
  await expect(button(page, /effort/i)).toHaveCount(0)
  const historyLength = await page.evaluate(() => history.length)
  await button(page, /^Growth or profit/).click()
  await messages(page)
    .first()
    .evaluate((row) => Object.assign(row, { isFirstRow: true }))
  await expect(messages(page).last()).toContainText('Web search: off', A_RUN)
  await expect(messages(page).last()).toContainText('Critical debate')
  await expect(page.locator('[data-conversation-id]')).toContainText('verdict')
  expect(
    await messages(page)
      .first()
      .evaluate((row) => 'isFirstRow' in row),
  ).toBe(true)
  expect(await page.evaluate(() => history.length)).toBe(historyLength)

  await page.setViewportSize({ width: 1280, height: 600 })
  await button(page, /^Council deliberation/).click()
  await expect(messages(page).last().getByText('Evaluations')).toBeVisible()
  await expect(button(page, /^Council deliberation/)).toBeInViewport()

  await ask(page, 'And then? demo:hang')
  await expect(messages(page).nth(3)).toContainText('2 answers', A_RUN)
  await page.reload()
  await expect(messages(page).nth(3)).toContainText('2 answers')
  await expect(messages(page).nth(3)).toBeInViewport()
  // The end folds the panel, but not over an answer that is being read.
  const answer = messages(page).nth(3).getByRole('button', { name: 'Response A' })
  await answer.click()
  await button(page, /^Stop/).click()
  await expect(button(page, /^Council deliberation/).last()).toBeVisible()
  await expect(answer).toBeVisible()

  const row = page.locator('[data-conversation-id]')
  await row.getByRole('button').click()
  await expect(page.getByRole('menuitem')).toHaveText([/Pin/, /Rename/, /Delete/])
  await page.getByRole('menuitem', { name: 'Delete' }).hover()
  await page.keyboard.type('our aim')
  await page.getByRole('menuitem', { name: 'Rename' }).click()
  await page.getByRole('textbox', { name: 'Rename' }).fill('Our aim')
  await page.keyboard.press('Enter')
  await row.getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Pin' }).click()
  await expect(page.getByRole('heading', { name: 'Pinned' })).toBeVisible()
  await expect(row).toContainText('Our aim')

  // The keys of conversations load after the page, with the toasts.
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
  await composer(page).press('Control+Shift+Backspace')
  await expect(page.getByText('It will be permanently deleted.')).toBeVisible()
  await button(page, 'Delete').click()
  await expect(page).toHaveURL(new RegExp(`${COUNCIL}$`))
  await expect(page.getByText('No Councils yet')).toBeVisible()
})

test('a research runs as its sentence says, and a toast leads back to the report', async ({ page }) => {
  test.slow()
  await signedInPerson(page)
  await page.goto(`/en${RESEARCH}`)
  await expect(button(page, 'Get started')).toBeVisible()
  const release = await holdBack(page, '/agentic-research')
  await button(page, 'Get started').click()
  // Opened early, it stays open when the composer comes.
  await page.getByRole('region', { name: 'Research setup' }).getByRole('button').click()
  await button(page, '2 rounds').click()
  release()
  await expect(composer(page)).toBeVisible()
  await button(page, '3 rounds').click()
  await button(page, '3 searches').click()
  await button(page, '2 searches').click()
  await button(page, 'Done').click()
  await button(page, 'Alder 4').first().click()
  await page.keyboard.type('cedar')
  await button(page, 'Cedar Pro').click()
  await expect(page.getByRole('dialog')).toContainText(
    /Cedar Pro\s+runs\s+2 searches\s+in each of\s+3 rounds/,
  )
  await page.keyboard.press('Escape')

  await ask(page, 'Tea in Gilan')
  await expect(page).toHaveURL(begunIn(RESEARCH))
  const address = page.url()
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await button(page, /Tea in Gilan/).click(A_RUN)
  await expect(page).toHaveURL(address)
  await expect(messages(page).last()).toContainText('after 6 invented searches')

  for (const wrong of [COUNCIL, '/chat']) {
    await page.goto(address.replace(RESEARCH, wrong))
    await expect(page).toHaveURL(address)
  }
  await page.goto(`${address}-gone`)
  await expect(page).toHaveURL(new RegExp(`${RESEARCH}$`))
})

test('a refused question keeps its place, and can be retried with another preset', async ({ page }) => {
  const { email } = await openLab(page, COUNCIL)
  const refuse = { status: 422, code: 'COUNCIL_PRESET_NOT_AVAILABLE' }
  await playMishap({ operation: 'askCouncil', email, refuse })
  await ask(page, 'Tea or coffee?')
  const alert = page.getByRole('alert')
  await expect(alert).toContainText('Choose another one')
  const preloaded = page.waitForResponse(/assets\/ChatPage-/)
  let loadedAt = 0
  page.on('requestfinished', () => (loadedAt = Date.now()))
  await page.reload()
  await expect(alert).toContainText('Choose another one')
  await preloaded
  // Its texts load after the page itself.
  await expect.poll(() => Date.now() - loadedAt).toBeGreaterThan(1000)
  // The chat is preloaded, so it opens at once on a slow line too.
  const release = await holdBack(page, /assets\/.*\.js/)
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await expect(button(page, 'New chat')).toBeVisible()
  release()
  await page.goBack()
  await expect(alert).toBeVisible()
  await expect(composer(page)).toHaveText('')

  await button(page, 'New Council').click()
  await expect(messages(page)).toHaveCount(0)
  await conversationRow(page, 'Tea or coffee?').click()
  await expect(alert).toBeVisible()
  await choosePreset(page, 'Problem solver')
  await page.locator('[data-conversation-id]').getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page).nth(1)).toContainText('Problem solver')
})

test('a question that is refused after another preset was chosen is retried with that one', async ({
  page,
}) => {
  const { email } = await openLab(page, COUNCIL)
  const refuse = { status: 422, code: 'COUNCIL_PRESET_NOT_AVAILABLE' }
  await playMishap({ operation: 'askCouncil', email, refuse })
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  await choosePreset(page, 'Problem solver')
  release()
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page).nth(1)).toContainText('Problem solver')
})

test('a refused first question keeps its place when another one is asked', async ({ page }) => {
  const { email } = await openLab(page, COUNCIL)
  const refuse = { status: 422, code: 'COUNCIL_PRESET_NOT_AVAILABLE' }
  await playMishap({ operation: 'askCouncil', email, refuse })
  await ask(page, 'Tea or coffee?')
  const alert = page.getByRole('alert')
  await expect(alert).toBeVisible()
  await ask(page, 'Bread or cake?')
  await expect(messages(page)).toHaveCount(2)
  await expect(messages(page).first()).toContainText('Bread or cake?')
  await page.reload()
  await expect(messages(page)).toHaveCount(2)
  await conversationRow(page, 'Tea or coffee?').click()
  await expect(messages(page)).toHaveCount(1)
  await expect(alert).toBeVisible()
})

test('a first question on a slow line pulls nobody away from another conversation', async ({ page }) => {
  await openLab(page, COUNCIL)
  await ask(page, 'An older one')
  await expect(page).toHaveURL(new RegExp(`${COUNCIL}/.+`))
  await expect(messages(page).last()).toContainText('Council deliberation', A_RUN)
  const older = page.url()
  await button(page, 'New Council').click()
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'A slow one')
  await expect(messages(page)).toContainText('A slow one')
  await button(page, 'New Council').click()
  await expect(messages(page)).toHaveCount(0)
  await conversationRow(page, 'An older one').click()
  await expect(page).toHaveURL(older)
  await composer(page).fill('My next thought')
  release()
  await expect(page.locator('[data-conversation-id]')).toHaveCount(2)
  await expect(page).toHaveURL(older)
  await expect(composer(page)).toHaveText('My next thought')
})

test('a question asked while the presets load goes out by itself, a suggestion only if nothing is written', async ({
  page,
}) => {
  await openLab(page, COUNCIL)
  const releaseFirst = await holdBack(page, '/council/presets')
  await page.reload()
  await button(page, /^Plan a launch/).click()
  await composer(page).fill('Tea or coffee?')
  releaseFirst()
  await expect(button(page, /members/)).toBeVisible()

  const release = await holdBack(page, '/council/presets')
  await page.reload()
  await expect(composer(page)).toHaveText('Tea or coffee?')
  await composer(page).press('Enter')
  await expect(button(page, 'Send')).toBeDisabled()
  release()
  await expect(messages(page).first()).toContainText('Tea or coffee?')
})

test('a question that a cut line or an ended session loses waits in its row', async ({ page }) => {
  const person = await openLab(page, COUNCIL)
  const line = await cutCalls(page, /\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  await expect(page.getByRole('alert')).toContainText('may not have arrived')
  await line.mend()
  await messages(page).getByRole('button', { name: 'Delete' }).click()
  await expect(messages(page)).toHaveCount(0)

  await page.context().clearCookies({ name: /zorvan/ })
  const refuse = { status: 401, code: 'UNAUTHORIZED' }
  await playMishap({ operation: 'askCouncil', email: person.email, refuse, times: 2 })
  await ask(page, 'Tea or coffee?')
  await expect(page).toHaveURL(/sign-in/)
  await signIn(page, person)
  await expect(messages(page)).toContainText('Tea or coffee?')
  await expect(composer(page)).toHaveText('')
})

test('a first question that arrives while the page is reloaded shows once, with what was written since', async ({
  page,
}) => {
  await openLab(page, COUNCIL)
  await page.route(/\/council\/ask/, () => {})
  const asked = page.waitForRequest(/\/council\/ask/)
  await ask(page, 'Tea or coffee?')
  const request = await asked
  await composer(page).fill('Written since')
  const address = page.url()
  await page.goto('about:blank')
  await page.request.post(request.url(), { headers: request.headers(), data: request.postDataJSON() })
  await page.goto(address)
  await expect(page).toHaveURL(begunIn(COUNCIL))
  await expect(messages(page)).toHaveCount(2)
  await expect(composer(page)).toHaveText('Written since')
})

test('what was written below a first question goes along while one looks at the chat', async ({ page }) => {
  await openLab(page, COUNCIL)
  const release = await holdBack(page, /\/council\/ask/)
  await ask(page, 'Translate this letter')
  await composer(page).fill('Now make it shorter')
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await expect(button(page, 'New chat')).toBeVisible()
  release()
  await page.waitForResponse(/\/council\/ask/)
  await page.goBack()
  await expect(page).toHaveURL(begunIn(COUNCIL))
  await expect(messages(page).first()).toContainText('Translate this letter')
  await expect(composer(page)).toHaveText('Now make it shorter')
})

test('a refused follow-up is kept when its conversation is deleted while the laboratory is closed', async ({
  page,
}) => {
  const { email } = await openLab(page, COUNCIL)
  await ask(page, 'Tea or coffee?')
  await expect(page).toHaveURL(begunIn(COUNCIL))
  const id = new URL(page.url()).pathname.split('/').at(-1)!
  await expect(messages(page)).toHaveCount(2)
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'askCouncil', email, refuse })
  await ask(page, 'With milk?')
  await expect(page.getByRole('alert')).toBeVisible()
  await page.goto('/download')
  await apiOf(page).deleteConversation(id)
  await page.goto(`/en${COUNCIL}`)
  await expect(keptTexts(page)).toContainText('With milk?')
})

test('an unavailable preset keeps the text, and an uncertain question asks before it is resent', async ({
  page,
}) => {
  await page.addInitScript(() => localStorage.setItem('ombrix:council-preset', 'deep-analysis'))
  const { email } = await signedInPerson(page)
  await page.goto(`/en${COUNCIL}`)
  await button(page, 'Get started').click()
  await expect(button(page, /Deep analysis/)).toBeVisible()
  await ask(page, 'Tea or coffee?')
  await expect(page.getByText('Choose an available Council first.')).toBeVisible()
  await expect(composer(page)).toHaveText('Tea or coffee?')

  await choosePreset(page, 'Problem solver')
  await playMishap({ operation: 'askCouncil', email, refuse: { status: 504, code: 'NO_ANSWER' } })
  await composer(page).press('Enter')
  await messages(page).getByRole('button', { name: 'Try again' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Try again' }).click()
  await expect(messages(page)).toHaveCount(2)
  await expect(composer(page)).toBeFocused()
})

test('a run that ended while the connection was down is caught up', async ({ page, context, browser }) => {
  test.slow()
  const person = await openLab(page, COUNCIL)
  await ask(page, 'Tea or coffee? demo:hang')
  await expect(button(page, /^Stop/)).toBeVisible()
  const elsewhere = await browser.newPage({ storageState: await context.storageState() })
  await elsewhere.goto(page.url())

  await context.setOffline(true)
  await cutSockets(person.email)
  await expect(messages(elsewhere).last()).toContainText('The Council is deliberating')
  await button(elsewhere, /^Stop/).click()
  await expect(button(elsewhere, 'Send')).toBeVisible()
  await elsewhere.close()
  await context.setOffline(false)

  await expect(messages(page).last()).toContainText('Council deliberation', A_RUN)
  await ask(page, 'And now?')
  await expect(messages(page)).toHaveCount(4)
})

test.describe('on a phone, in Persian', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('the showcase opens from a link while signed out, and Research is set up by touch', async ({
    page,
  }) => {
    const text = textsOf('fa')
    await page.goto('/fa/auth/sign-in#laboratory/research')
    await expect(page.getByText(text('page.laboratory.exhibits.research.tagline'))).toBeVisible()

    await signedInPerson(page)
    await page.goto(RESEARCH)
    await button(page, text('lab-get-started')).tap()
    await page
      .getByRole('region', { name: text('research-setup') })
      .getByRole('button')
      .tap()
    await button(page, '۲ دور').tap()
    await button(page, '۱ دور').tap()
    await button(page, text('close')).tap()
    await button(page, new RegExp(text('page.agentic-research.suggestions.inference-chips.title'))).tap()
    await expect(messages(page).last()).toContainText('پس از ۳ جست‌وجوی', A_RUN)
  })
})
