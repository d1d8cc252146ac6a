import {
  apiOf,
  fillWorkspace,
  holdBack,
  loseResponse,
  playMishap,
  signedInPerson,
  signInQuietly,
} from './localService'
import { newPerson, serviceUrl, signIn, signOut, signUp } from './people'
import { expect, type Page, test } from './test'

const toast = (page: Page) => page.locator('[data-sonner-toast]')

test('someone signs up, reads the code in the outbox, stays in after a reload and signs out', async ({
  page,
}) => {
  const person = await signUp(page)
  await page.getByRole('link', { name: 'Get started' }).click()
  await expect(page).toHaveURL(/\/chat$/)
  await page.reload()
  await expect(page).toHaveURL(/\/chat$/)

  await page.goto(serviceUrl('/outbox'))
  await expect(page.locator(`[data-to="${person.email}"] .code`)).toHaveText(/^\d{6}$/)

  await page.goto('/chat')
  await signOut(page)
  await page.goto('/chat')
  await expect(page).toHaveURL(/\/auth\/sign-in/)
})

test('a deep link is reached after signing in, also when the session has ended meanwhile', async ({
  page,
}) => {
  const person = await signedInPerson(page)
  await page.context().clearCookies({ name: /zorvan/ })
  await page.goto('/en/chat?x=1')
  await expect(page).toHaveURL(/\/auth\/sign-in\?returnTo=/)
  await signIn(page, person)
  await expect(page).toHaveURL(/\/chat\?x=1$/)
})

test('signing out in one tab takes the other one out too, and signing in takes it along', async ({
  page,
}) => {
  const person = await signedInPerson(page)
  const other = await page.context().newPage()
  await other.goto('/en/chat')
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email: person.email, refuse })
  await other.getByRole('textbox').fill('Nobody else may read this')
  await other.getByRole('textbox').press('Enter')
  await expect(other.getByRole('alert')).toBeVisible()
  await page.goto('/en/chat')
  // The other tab hears of it last.
  const letItHear = await holdBack(other, '/auth/get-session*')
  await signOut(page, { unsent: 1 })
  letItHear()
  await expect(other).toHaveURL(/\/auth\/sign-in/)
  expect(await other.evaluate(() => JSON.stringify(localStorage))).not.toContain('Nobody else')

  await other.goto('/auth/sign-in?returnTo=/chat?x=1')
  await expect(other.getByLabel('E-mail')).toBeVisible()
  await signIn(page, person)
  await expect(other).toHaveURL(/\/chat\?x=1$/)
})

test('a question sent after the session has ended waits for its writer, and goes when somebody else comes', async ({
  page,
}) => {
  const other = await signedInPerson(page)
  const writer = await signedInPerson(page)
  const question = 'What did I want to know?'
  const composer = page.locator('.composer-text')
  const unsent = page.getByRole('link', { name: question })
  for (const next of [writer, other]) {
    await page.goto('/en/chat')
    await composer.fill(question)
    // Else another call may notice the end of the session before the question is sent.
    await page.waitForLoadState('networkidle')
    const headers = { origin: new URL(page.url()).origin }
    await page.request.post(serviceUrl('/auth/sign-out'), { headers, data: {} })
    await composer.press('Enter')
    await expect(page).toHaveURL(/\/auth\/sign-in/)
    await signIn(page, next)
    await expect(composer).toHaveText('')
    await expect(unsent).toHaveCount(next === writer ? 1 : 0)
  }
  await expect(page).toHaveURL(/\/chat$/)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(question)
})

test('whoever comes while the service is down hears so, and is asked to sign in when it is back', async ({
  page,
}) => {
  const service = `${serviceUrl('')}/**`
  await page.route(service, (route) => route.abort())
  await page.goto('/en/chat?x=1')
  await expect(toast(page)).toHaveText('We can’t reach the service. Trying again…')
  await page.unroute(service)
  await expect(page).toHaveURL(/\/auth\/sign-in\?returnTo=\/chat\?x=1$/)
  await expect(toast(page)).toBeHidden()
})

test('whoever is signed in leaves the sign-in page as soon as the service is back', async ({ page }) => {
  await signedInPerson(page)
  const service = `${serviceUrl('')}/**`
  // A public network answers with a page of its own.
  await page.route(service, (route) => {
    const origin = new URL(page.url()).origin
    const headers = { 'access-control-allow-origin': origin, 'access-control-allow-credentials': 'true' }
    return route.fulfill({ headers, contentType: 'text/html', body: '<h1>Accept our terms</h1>' })
  })
  await page.goto('/en/auth/sign-in?returnTo=/chat?x=1')
  await expect(page.getByLabel('E-mail')).toBeVisible()
  await page.unroute(service)
  await expect(page).toHaveURL(/\/chat\?x=1$/)
})

test('name and e-mail survive a reload until somebody signs in, and Back then leads past the sign-in pages', async ({
  page,
}) => {
  const person = await signedInPerson(page)
  await page.context().clearCookies({ name: /zorvan/ })
  await page.goto('/download')
  await page.goto('/en/auth/sign-up')
  await page.getByLabel('Name').fill(person.name)
  await page.getByLabel('E-mail').fill(person.email)
  // Chromium sends this when it fills in a stored address.
  await page
    .getByLabel('E-mail')
    .evaluate((field) => field.dispatchEvent(new Event('keydown', { bubbles: true })))
  await page.getByLabel('Password', { exact: true }).fill(person.password)
  await page.reload()
  await expect(page.getByLabel('Name')).toHaveValue(person.name)
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('')
  await page.getByRole('link', { name: 'Sign in' }).click()
  await expect(page.getByRole('heading', { name: 'Welcome' })).toBeVisible()
  await expect(page.getByLabel('E-mail')).toHaveValue(person.email)
  await signIn(page, person)
  await expect(page).toHaveURL(/\/chat$/)
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain(person.email)

  // The sign-up page makes way for the chat, so that the next step leads past it.
  await page.goBack()
  await expect(page).toHaveURL(/\/chat$/)
  await page.goBack()
  await expect(page).toHaveURL(/\/download$/)
})

test('a wrong password and an unknown address are refused alike, and too many tries have to wait', async ({
  page,
}) => {
  const person = await signedInPerson(page)
  await page.context().clearCookies({ name: /zorvan/ })
  await page.goto('/en/auth/sign-in')
  const refused = async (email: string, password: string) => {
    const answer = page.waitForResponse((response) => response.url().endsWith('/sign-in/email'))
    await signIn(page, { email, password })
    const { code } = await (await answer).json()
    await expect(toast(page).first()).toHaveText('The e-mail or password is wrong.')
    await expect(page.getByLabel('E-mail')).toHaveValue(email)
    return code
  }
  const codes = [await refused(newPerson('Nobody').email, 'some-password')]
  // Without a submit event, as some password managers do.
  await page.locator('form').evaluate((form: HTMLFormElement) => form.submit())
  for (let tries = 0; tries < 5; tries++) codes.push(await refused(person.email, `wrong-password-${tries}`))
  expect(new Set(codes).size).toBe(1)
  await signIn(page, person)
  await expect(toast(page).filter({ hasText: 'Too many tries' })).toBeVisible()
  await expect(page).toHaveURL(/sign-in$/)
})

test('a forgotten password is replaced by the link from the outbox, which works once', async ({ page }) => {
  const person = await signedInPerson(page)
  await page.context().clearCookies({ name: /zorvan/ })
  // Tries with the old password don't count any more afterwards.
  for (let tries = 0; tries < 5; tries++)
    await signInQuietly(page, { ...person, password: 'forgotten' }).catch(() => {})
  await page.goto('/en/auth/sign-in')
  await page.getByRole('link', { name: 'Forgot your password?' }).click()
  await expect(page.getByRole('heading', { name: 'Forgot your password?' })).toBeVisible()
  await page.getByLabel('E-mail').fill(person.email)
  await page.getByRole('button', { name: 'Send reset link' }).click()
  await expect(page.getByRole('heading', { name: 'Check your e-mail' })).toBeVisible()

  await page.goto(serviceUrl('/outbox'))
  const link = await page.locator(`[data-to="${person.email}"] a`).getAttribute('href')
  await page.goto(link!)
  await page.getByLabel('New password').fill('a-new-secret-2')
  await page.getByLabel('Repeat password').fill('a-new-secret-2')
  await page.getByRole('button', { name: 'Save password' }).click()
  await expect(page).toHaveURL(/\/auth\/sign-in$/)
  await signIn(page, { email: person.email, password: 'a-new-secret-2' })
  await expect(page).toHaveURL(/\/chat$/)

  await page.goto(link!)
  await expect(page.getByRole('heading', { name: 'This link no longer works' })).toBeVisible()
})

test('someone comes in with a social account, or turns back at the provider', async ({ page }) => {
  const { email, name } = newPerson('Social')
  await page.goto('/en/auth/sign-in?returnTo=/chat?from=link')
  await page.getByRole('button', { name: 'Google' }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(page).toHaveURL(/\/auth\/sign-in\?returnTo=/)

  await page.getByRole('button', { name: 'Google' }).click()
  await page.getByLabel('Name').fill(name)
  await page.getByLabel('E-mail').fill(email)
  await page.getByRole('button', { name: 'Continue', exact: true }).click()
  await expect(page).toHaveURL(/\/chat\?from=link$/)
})

test('what has worked although its response was lost is not told as a refusal', async ({ page }) => {
  const person = newPerson()
  const outbox = await page.context().newPage()
  const mails = outbox.locator(`[data-to="${person.email}"]`)
  const noAnswer = toast(page).filter({ hasText: 'No answer came from the service' })

  await loseResponse(page, '/auth/sign-up/email')
  await page.goto('/en/auth/sign-up')
  await page.getByLabel('Name').fill(person.name)
  await page.getByLabel('E-mail').fill(`\u200f${person.email}`)
  await page.getByLabel('Password', { exact: true }).fill(person.password)
  await page.getByLabel('Repeat password').fill(person.password)
  await page.getByRole('button', { name: 'Create an account' }).click()
  await expect(noAnswer).toBeVisible()
  await page.getByRole('button', { name: 'Create an account' }).click()
  await expect(page.getByText(`We sent a verification code to ${person.email}`)).toBeVisible()
  await outbox.goto(serviceUrl('/outbox'))
  // Nobody is told that somebody tried to sign up with their address.
  await expect(mails).toHaveCount(1)

  await loseResponse(page, '/auth/email-otp/verify-email')
  await page.getByLabel('Verification code').fill((await mails.locator('.code').textContent())!)
  await page.getByRole('button', { name: 'Verify' }).click()
  await expect(toast(page).filter({ hasText: `${person.email} is verified` })).toBeVisible()
  await expect(page).toHaveURL(/\/chat$/)

  await loseResponse(page, '/auth/sign-out')
  await signOut(page)
  await page.goto('/en/chat')
  await expect(page).toHaveURL(/\/auth\/sign-in/)
})

test('a browser that blocks cookies is named as the cause', async ({ page }) => {
  // It blocks the database too, and Firefox the channels between windows.
  await page.addInitScript(() => {
    const get = () => {
      throw new DOMException('Blocked', 'SecurityError')
    }
    for (const name of ['indexedDB', 'BroadcastChannel']) Object.defineProperty(window, name, { get })
  })
  const person = await signedInPerson(page)
  await page.context().clearCookies()
  await page.route(serviceUrl('/auth/get-session*'), async (route) => {
    await page.context().clearCookies()
    await route.continue()
  })
  await page.goto('/en/auth/sign-in')
  await signIn(page, person)
  await expect(toast(page)).toContainText('Your browser blocks our cookies')
})

test('a session that ends keeps the place, says so, and leads somebody else to their own chat', async ({
  page,
}) => {
  const other = await signedInPerson(page)
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const place = new RegExp(`/chat/${conversationId}$`)
  await page.goto(`/en/chat/${conversationId}`)
  for (const next of [person, other]) {
    await expect(page.locator('.composer-text')).toBeVisible()
    await expect(async () => {
      // A response that is still on its way sets them again.
      await page.context().clearCookies({ name: /zorvan/ })
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      await expect(page).toHaveURL(/\/auth\/sign-in/, { timeout: 1000 })
    }).toPass()
    await expect(page.getByText('Your session has ended')).toBeVisible()
    await signIn(page, next)
    await expect(page).toHaveURL(next === person ? place : /\/chat$/)
  }
  // The first language of a new profile is the one it was opened in, also for the second person here.
  await expect.poll(async () => (await apiOf(page).getCurrentUserProfile()).locale).toBe('en-US')
})

test('an address that belongs to a social account names the ways in, once', async ({ page }) => {
  const { email } = newPerson('Social')
  const continueWith = async (provider: string) => {
    await page.goto('/en/auth/sign-in')
    await page.getByRole('button', { name: provider }).click()
    // The page that is left has such a field, too.
    await expect(page.getByRole('heading', { name: `Continue with ${provider}` })).toBeVisible()
    await page.getByLabel('E-mail').fill(email)
    await page.getByRole('button', { name: 'Continue', exact: true }).click()
  }
  await continueWith('Google')
  await expect(page).toHaveURL(/\/chat$/)
  await page.context().clearCookies({ name: /zorvan/ })
  await continueWith('GitHub')
  await expect(toast(page)).toContainText('This e-mail already has an account')
  await expect(page).not.toHaveURL(/error=/)
})
