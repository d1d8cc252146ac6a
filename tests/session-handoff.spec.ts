import { signedInPerson } from './localService'
import { signIn } from './people'
import { type BrowserContext, expect, type Page, test } from './test'
import { field, storedDrafts } from './writing'

/** What the shell asked the system browser to open. */
const openedAddress = (shell: Page) =>
  shell.evaluate(() => {
    const isOpening = ([name]: unknown[]) => name === 'openExternal' || name === 'browser.open'
    return window.shellCalls?.findLast(isOpening)?.[1] as string
  })

/** Plays the system browser: opens what the shell asked for, and gives the address that leads back to the shell. */
async function passThroughBrowser(
  system: BrowserContext,
  address: string,
  act: (page: Page) => Promise<void>,
) {
  const page = await system.newPage()
  await page.goto(address)
  await act(page)
  await expect(page).toHaveURL(/\/auth\/handoff\/complete\?token=/)
  const token = new URL(page.url()).searchParams.get('token')
  await page.close()
  return `zorvan://auth?token=${token}`
}

test('the desktop shell takes over a sign-in from the browser, and refuses one that it did not ask for', async ({
  browser,
  pageErrors,
}) => {
  const shell = await browser.newPage()
  const system = await browser.newContext()
  const person = await signedInPerson(await system.newPage())
  await system.clearCookies({ name: /zorvan/ })

  await shell.goto('/en/auth/sign-in?as=desktop&returnTo=/chat/from-the-shell')
  await shell.getByRole('button', { name: 'Sign in with your browser' }).click()
  await expect(shell.getByText('Waiting for you to sign in')).toBeVisible()
  const first = await openedAddress(shell)
  const foreign = await passThroughBrowser(system, first, (page) => signIn(page, person))

  // A second request replaces the first, whose answer then counts no more.
  await shell.getByRole('button', { name: 'Open the browser again' }).click()
  await expect.poll(() => openedAddress(shell)).not.toBe(first)
  const second = await openedAddress(shell)
  await shell.evaluate((address) => window.openDeepLink?.(address), foreign)
  await expect(shell.getByText('Sign-in wasn’t completed')).toBeVisible()
  expect(pageErrors.pop()).toContain('does not match the pending sign-in request')
  await expect(shell.getByText('Waiting for you to sign in')).toBeHidden()

  await shell.getByRole('button', { name: 'Open the browser again' }).click()
  await expect.poll(() => openedAddress(shell)).not.toBe(second)
  const chat = await system.newPage()
  await chat.goto('/en/chat')
  await field(chat).fill('Not sent yet')
  await expect.poll(() => storedDrafts(chat)).toContain('Not sent yet')
  const own = await passThroughBrowser(system, await openedAddress(shell), async (page) => {
    await page.getByRole('button', { name: 'Use another account' }).click()
    await expect(page.getByRole('alertdialog')).toContainText('1 message that you haven’t sent')
    await page.getByRole('button', { name: 'Cancel' }).click()
    await page.getByRole('button', { name: `Continue as ${person.name}` }).click()
  })
  await shell.evaluate((address) => window.openDeepLink?.(address), own)
  await expect(shell).toHaveURL(/\/chat\/from-the-shell$/)

  // A shell may hand over its launch address again at the next start.
  await shell.evaluate(() => sessionStorage.removeItem('ombrix:handled-address'))
  const toasts = shell.locator('[data-sonner-toast]')
  await expect(toasts).toHaveCount(0)
  await shell.evaluate((address) => window.openDeepLink?.(address), own)
  await shell.waitForLoadState('networkidle')
  await expect(toasts).toHaveCount(0)
})

test('the page that hands over a sign-in names whoever is signed in by now', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/auth/handoff?client_id=electron&state=1&code_challenge=1')
  await expect(page.getByRole('button', { name: 'Continue as Sara' })).toBeVisible()
  const other = await page.context().newPage()
  await signedInPerson(other, 'Omid')
  await other.goto('/en/chat')
  await expect(page.getByRole('button', { name: 'Continue as Omid' })).toBeVisible()
})

test('another account for the app deletes no half-written form unasked', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat#support')
  await page.getByRole('textbox', { name: 'Message', exact: true }).fill('The export is')
  await page.goto('/en/auth/handoff?client_id=electron&state=1&code_challenge=1')
  await page.getByRole('button', { name: 'Use another account' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('Unsaved text will be deleted')
})

for (const platform of ['android', 'ios']) {
  test(`the ${platform} shell signs in through its browser, closes it and stays signed in`, async ({
    browser,
  }) => {
    const shell = await browser.newPage()
    const system = await browser.newContext()
    const person = await signedInPerson(await system.newPage())

    await shell.goto(`/en/auth/sign-in?as=${platform}`)
    await shell.getByRole('button', { name: 'Sign in with your browser' }).click()
    await expect(shell.getByText('Waiting for you to sign in')).toBeVisible()
    const callback = await passThroughBrowser(system, await openedAddress(shell), (page) =>
      page.getByRole('button', { name: `Continue as ${person.name}` }).click(),
    )
    await shell.evaluate((address) => window.openDeepLink?.(address), callback)
    await expect(shell).toHaveURL(/\/chat$/)
    expect(await shell.evaluate(() => window.shellCalls)).toContainEqual(['browser.close'])
    await shell.reload()
    await expect(shell.getByRole('textbox')).toBeVisible()
  })
}

test('a request that expires while somebody waits for a mail can be made again with the browser’s account', async ({
  browser,
  pageErrors,
}) => {
  const shell = await browser.newPage()
  const system = await browser.newContext()
  const person = await signedInPerson(await system.newPage())
  const confirm = (page: Page) => page.getByRole('button', { name: `Continue as ${person.name}` }).click()

  await shell.goto('/en/auth/sign-up?as=android')
  await shell.getByRole('button', { name: 'Create an account in your browser' }).click()
  await expect(shell.getByText('Waiting for you to sign in')).toBeVisible()
  const first = await openedAddress(shell)
  const late = await passThroughBrowser(system, first, confirm)
  await shell.evaluate((address) => {
    const pending = JSON.parse(localStorage.getItem('ombrix:auth-handoff')!)
    localStorage.setItem('ombrix:auth-handoff', JSON.stringify({ ...pending, expiresAt: Date.now() }))
    window.openDeepLink?.(address)
  }, late)
  await expect(shell.getByText('That sign-in request has expired')).toBeVisible()
  expect(pageErrors.pop()).toContain('The sign-in request expired')

  await shell.getByRole('button', { name: 'Open the browser again' }).click()
  await expect.poll(() => openedAddress(shell)).not.toBe(first)
  const callback = await passThroughBrowser(system, await openedAddress(shell), confirm)
  await shell.evaluate((address) => window.openDeepLink?.(address), callback)
  await expect(shell).toHaveURL(/\/chat$/)
})
