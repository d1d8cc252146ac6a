import {
  addColleague,
  apiOf,
  holdBack,
  playMishap,
  samplePerson,
  signedInPerson,
  signInQuietly,
} from './localService'
import { newPerson, serviceUrl, signIn, signOut, signUp } from './people'
import { type Browser, button, expect, type Page, pressByEar, test } from './test'

const selector = (page: Page) =>
  page.getByRole('region', { name: 'Workspace', exact: true, includeHidden: true }).locator('> button')
const panel = (page: Page) => page.getByRole('dialog', { name: 'Workspace settings' })
const toast = (page: Page, text: string) => page.locator('[data-sonner-toast]').filter({ hasText: text })
const confirm = (page: Page, action: string) => button(page.getByRole('alertdialog'), action).click()

async function openPanel(page: Page) {
  await selector(page).click()
  await button(page.getByRole('region', { name: 'Workspace', exact: true }), 'Settings').click()
  await expect(panel(page).getByRole('heading', { name: 'Danger zone' })).toBeVisible()
}

/** The owner of a new workspace, with its settings open. */
async function ownerInPanel(page: Page) {
  const owner = await signedInPerson(page, 'Mina')
  await page.goto('/en/chat')
  await openPanel(page)
  return owner
}

async function sendInvitation(page: Page, email: string) {
  await panel(page).getByRole('button', { name: 'Add members' }).click()
  const dialog = page.getByRole('dialog', { name: 'Add members' })
  await expect(dialog.getByLabel('E-mail')).toBeFocused()
  await expect(dialog.locator('[data-slot="input-group"]')).not.toHaveCSS('box-shadow', 'none')
  await dialog.getByLabel('E-mail').fill(email)
  await button(dialog, 'Add members').click()
  return dialog
}

async function invite(page: Page, email: string) {
  await expect(await sendInvitation(page, email)).toBeHidden()
  await expect(panel(page).getByText(email)).toBeVisible()
}

const newestMail = async (page: Page, email: string) => {
  const outbox = await page.context().newPage()
  await outbox.goto(serviceUrl('/outbox'))
  const mail = outbox.locator(`[data-to="${email}"]`).first()
  const read = await mail.evaluate((article) => ({
    link: article.querySelector('a')?.href ?? '',
    code: article.querySelector('.code')?.textContent ?? '',
  }))
  await outbox.close()
  return read
}

const secondBrowser = async (browser: Browser) => (await browser.newContext()).newPage()

test('an owner sets up a workspace, and a newcomer joins by link, is promoted and removed', async ({
  page,
  browser,
}) => {
  test.slow()
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await ownerInPanel(page)
  await button(panel(page), 'Change').click()
  await panel(page).getByLabel('Workspace name').fill('x'.repeat(101))
  await expect(panel(page).getByRole('alert')).toHaveText('Use at most 100 characters')
  await panel(page).getByLabel('Workspace name').fill('  Night owls ')
  await page.keyboard.press('Enter')
  await expect(selector(page)).toContainText('Night owls')
  await page.getByRole('radio', { name: 'Members pay' }).click()
  await expect(page.getByRole('radio', { name: 'Members pay' })).toBeChecked()

  await button(panel(page), 'Manage models').click()
  const tiles = page.getByRole('region', { name: 'Allowed models' }).getByRole('button')
  for (const place of [0, 1, 2]) await tiles.nth(place).click()
  const firstModel = await tiles.first().locator('bdi').innerText()
  await button(page, 'Update').click()
  await expect(tiles).toHaveCount(0)

  const kian = newPerson('Kian')
  await invite(page, kian.email)
  await button(panel(page), `Copy invitation link: ${kian.email}`).click()
  const link = await page.evaluate(() => navigator.clipboard.readText())
  expect((await newestMail(page, kian.email)).link).toBe(link)

  const guest = await secondBrowser(browser)
  await guest.goto(link)
  await guest.getByRole('main').getByRole('link', { name: 'Sign in' }).click()
  await expect(guest).toHaveURL(/sign-in\?returnTo=/)
  await signUp(guest, kian, new URL(guest.url()).search)
  await guest.getByRole('link', { name: 'Get started' }).click()
  await button(guest, 'Send me a code').click()
  await guest.getByLabel('Verification code').fill('000 00۰')
  await button(guest, 'Verify').click()
  await expect(guest.getByText('This code is wrong').first()).toBeVisible()
  await guest.getByLabel('Verification code').fill((await newestMail(guest, kian.email)).code)
  await button(guest, 'Verify').click()

  await expect(guest.getByRole('heading', { name: 'Night owls' })).toBeVisible()
  await expect(guest.locator('main header img')).toHaveAttribute('src', /svg/)
  await expect(guest.getByRole('main')).toContainText('Members pay')
  await expect(guest.getByRole('main')).toContainText(firstModel)
  // The event arrives while the accepted workspace is still being fetched.
  const release = await holdBack(guest, '/workspaces')
  await button(guest, 'Accept').click()
  await expect(panel(page).getByText('Kian', { exact: true })).toBeVisible()
  await expect(button(guest, 'Decline')).toBeDisabled()
  release()
  await expect(selector(guest)).toContainText('Night owls')

  await openPanel(guest)
  await expect(button(panel(guest), 'Change')).toBeHidden()
  await button(panel(page), 'Make admin: Kian').click()
  await button(panel(guest), 'Manage models').click()
  await button(panel(page), 'Make member: Kian').click()
  await expect(guest.getByRole('dialog', { name: 'Allowed models' })).toBeHidden()
  await button(panel(page), 'Remove: Kian').click()
  await confirm(page, 'Remove')
  await expect(panel(guest)).toBeHidden()
  await expect(selector(guest)).toContainText('Kian')
  await guest.goto(link)
  await expect(guest.getByRole('heading', { name: 'Invitation not found' })).toBeVisible()
  await guest.context().close()
})

test('a member joins by the toast and leaves; the owner disables, enables and deletes', async ({
  page,
  browser,
}) => {
  test.slow()
  const guest = await secondBrowser(browser)
  const omid = await signedInPerson(guest, 'Omid')
  await guest.goto('/en/chat')
  await signedInPerson(page, 'Mina')
  await page.goto('/en/chat')
  await selector(page).click()
  await button(page, 'New workspace').click()
  await page.getByLabel('Workspace name').fill('Short-lived')
  await page.keyboard.press('Enter')
  await expect(selector(page)).toContainText('Short-lived')
  // The dialog that the sidebar has opened before must still come to lie above the panel.
  await button(page, 'Add members').click()
  await button(page.getByRole('dialog'), 'Cancel').click()
  await openPanel(page)
  await invite(page, omid.email)
  await button(toast(guest, 'Short-lived'), 'Accept').dblclick({ delay: 90 })
  await expect(selector(guest)).toContainText('Short-lived')
  await expect(toast(guest, 'Invitation accepted')).toHaveCount(1)

  const refused = await sendInvitation(page, omid.email)
  await expect(toast(page, 'already a member')).toBeVisible()
  await expect(refused.getByLabel('E-mail')).toHaveValue(omid.email)
  await button(refused, 'Cancel').click()

  // Announced to screen readers too.
  const notice = guest.locator('[id$=composer-notice]', { hasText: 'accepts no messages' })
  await guest.locator('.composer-text').pressSequentially('Half a')
  await button(panel(page), 'Disable').click()
  await expect(notice).toBeVisible()
  await button(panel(page), 'Enable').click()
  await expect(notice).toBeHidden()
  await expect(guest.locator('.composer-text')).toBeFocused()

  await openPanel(guest)
  await button(panel(guest), 'Leave workspace').click()
  await expect(guest.getByRole('alertdialog')).toContainText('1 message that you haven’t sent')
  await confirm(guest, 'Leave workspace')
  await expect(toast(guest, 'You left the workspace')).toBeVisible()
  await expect(selector(guest)).toContainText('Omid')
  await expect(panel(page).getByText('Omid', { exact: true })).toBeHidden()

  await button(panel(page), 'Delete workspace').click()
  await expect(page.getByRole('alertdialog')).toContainText('Short-lived')
  await confirm(page, 'Delete workspace')
  await expect(toast(page, 'Workspace deleted')).toBeVisible()
  await expect(panel(page)).toBeHidden()
  await selector(page).click()
  await expect(page.getByText('Short-lived')).toBeHidden()
  await guest.context().close()
})

test('a workspace that was slow to join waits until one has finished writing', async ({ page, browser }) => {
  const guest = await secondBrowser(browser)
  const omid = await signedInPerson(guest, 'Omid')
  await signedInPerson(page, 'Mina')
  await page.goto('/en/chat')
  const [workspace] = await apiOf(page).getAllWorkspaces()
  await apiOf(page).issueInvitation({ email: omid.email, workspaceId: workspace!.id })

  await guest.goto('/en/chat')
  await expect(guest.locator('.composer-text')).toBeFocused()
  await selector(guest).click()
  const release = await holdBack(guest, '/invitations/accept')
  await button(guest, 'Accept').click()
  await guest.keyboard.press('Escape')
  await guest.locator('.composer-text').pressSequentially('Half a sentence')
  release()
  await expect(toast(guest, 'Invitation accepted')).toBeVisible()
  await expect(selector(guest)).toContainText('Omid')
  await expect(guest.locator('.composer-text')).toHaveText('Half a sentence')
  await button(toast(guest, 'Invitation accepted'), 'Open').click()
  await expect(selector(guest)).toContainText('Mina')
  await guest.context().close()
})

test('a window stays in its workspace over a reload, whatever another window has opened since', async ({
  page,
  context,
}) => {
  test.slow()
  const omid = await addColleague(await signedInPerson(page, 'Mina'), 'Omid')
  await page.goto('/en/chat')
  await signOut(page)
  await signIn(page, omid)
  await expect(selector(page)).toContainText('Omid')

  const other = await context.newPage()
  await other.goto('/en/chat')
  await selector(other).click()
  await other.getByRole('region', { name: 'Workspace' }).getByText('Mina').click()
  await expect(selector(other)).toContainText('Mina')

  await page.reload()
  await page.locator('.composer-text').fill('Is my salary fair?')
  await page.keyboard.press('Enter')
  const api = apiOf(page)
  const [own] = await api.getAllWorkspaces()
  const read = () => api.getConversationsForSidebar(own!.id, { page: 1, limit: 10 })
  await expect.poll(async () => (await read()).conversations).toHaveLength(1)
})

test('in the switcher, a second Enter after “Decline” accepts nothing, and “Accept” opens the workspace', async ({
  page,
  browser,
}) => {
  const guest = await secondBrowser(browser)
  const omid = await signedInPerson(guest, 'Omid')
  await signedInPerson(page, 'Mina')
  const [workspace] = await apiOf(page).getAllWorkspaces()
  const unwanted = await apiOf(page).createWorkspace({ workspaceName: 'Atlas' })
  for (const { id } of [workspace!, unwanted])
    await apiOf(page).issueInvitation({ email: omid.email, workspaceId: id })
  await guest.goto('/en/chat')
  // It takes the focus once it has loaded.
  await expect(guest.locator('.composer-text')).toBeFocused()
  await selector(guest).press('Enter')
  await button(guest, 'Decline').first().press('Enter')
  await expect(toast(guest, 'Invitation declined')).toBeVisible()
  await expect(guest.getByRole('listitem').filter({ hasText: 'Mina invited you' })).toBeFocused()
  await guest.keyboard.press('Enter')
  await expect(button(guest, 'Accept')).toBeEnabled()
  await button(guest, 'Accept').click()
  await expect(selector(guest)).toContainText('Mina')
  await expect(selector(guest)).toHaveAttribute('aria-expanded', 'false')
  await guest.context().close()
})

test('whoever chooses models hears that somebody else has chosen meanwhile', async ({ page }) => {
  await ownerInPanel(page)
  await button(panel(page), 'Manage models').click()
  const tiles = page.getByRole('region', { name: 'Allowed models' }).getByRole('button')
  await tiles.first().click()
  const api = apiOf(page)
  const [workspace] = await api.getAllWorkspaces()
  const [, other] = await api.getAllModelsHttp()
  await api.updateWorkspace(workspace!.id, { whiteList: [other!.id] })
  await expect(page.getByRole('alert')).toContainText(other!.displayName)
  await button(page, 'Cancel').click()
  await button(panel(page), 'Manage models').click()
  await expect(tiles.first()).toBeVisible()
  await expect(page.getByRole('alert')).toHaveCount(0)
})

test('what is typed or chosen while the change before is still being saved stays', async ({ page }) => {
  await ownerInPanel(page)
  const stored = async () => (await apiOf(page).getAllWorkspaces())[0]!
  const path = `/workspaces/${(await stored()).id}`
  const name = panel(page).getByLabel('Workspace name')
  const tiles = page.getByRole('region', { name: 'Allowed models' }).getByRole('button')

  const releaseName = await holdBack(page, path)
  await button(panel(page), 'Change').click()
  await name.fill('Night owls')
  await name.press('Enter')
  await name.press('Escape')
  await expect(name).toHaveValue('Night owls')
  await button(panel(page), 'Close').click()
  await openPanel(page)
  await button(panel(page), 'Change').click()
  await name.fill('Early birds')
  releaseName()
  await expect(toast(page, 'Workspace renamed')).toBeVisible()
  await expect(name).toHaveValue('Early birds')
  expect((await stored()).name).toBe('Night owls')
  await page.unroute(serviceUrl(path))

  const releaseModels = await holdBack(page, path)
  await button(panel(page), 'Manage models').click()
  await tiles.nth(0).click()
  await button(page, 'Update').click()
  await page.keyboard.press('Escape')
  await expect(tiles).toHaveCount(0)
  await button(panel(page), 'Manage models').click()
  await tiles.nth(1).click()
  releaseModels()
  await expect(toast(page, 'Workspace updated')).toBeVisible()
  await expect(tiles.nth(1)).toHaveAttribute('aria-pressed', 'true')
  expect((await stored()).whiteList).toHaveLength(1)
  await page.unroute(serviceUrl(path))
  await page.keyboard.press('Escape')

  const releaseNewName = await holdBack(page, path)
  await name.press('Enter')
  await panel(page).getByRole('button', { name: 'Add members' }).click()
  const email = page.getByLabel('E-mail')
  await email.fill('omid')
  releaseNewName()
  await expect(name).toBeHidden()
  await page.keyboard.type('@example.com')
  await expect(email).toHaveValue('omid@example.com')
})

test('the invitation page survives a refusal, follows a cancellation and takes one id only', async ({
  page,
  browser,
}) => {
  test.slow()
  const guest = await secondBrowser(browser)
  const { email } = await signedInPerson(guest, 'Omid')
  await ownerInPanel(page)
  await invite(page, email)
  await page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('refused'))
  })
  await button(panel(page), `Copy invitation link: ${email}`).click()
  await expect(toast(page, 'Something went wrong')).toBeVisible()
  const { link } = await newestMail(page, email)
  const notFound = guest.getByRole('heading', { name: 'Invitation not found' })
  for (const query of ['', '?id=foreign', `${new URL(link).search}&id=again`]) {
    await guest.goto(`/en/invitation${query}`)
    await expect(notFound).toBeVisible()
  }

  await guest.goto(link)
  await playMishap({
    operation: 'acceptInvitation',
    email,
    refuse: { status: 409, code: 'INVITATION_NOT_PENDING' },
  })
  await expect(button(guest, 'Accept')).toBeVisible()
  const readAgain = guest.waitForRequest(serviceUrl('/invitations'))
  await button(guest, 'Accept').click()
  await readAgain
  await expect(toast(guest, 'no longer open')).toBeVisible()
  await expect(button(guest, 'Decline')).toBeEnabled()
  await pressByEar(button(panel(page), `Cancel: ${email}`))
  await expect(notFound).toBeVisible()
  await expect(panel(page).getByRole('listitem').filter({ hasText: 'Add members' })).toBeFocused()

  await invite(page, email)
  const refuse = { status: 403, code: 'FORBIDDEN' }
  await playMishap({ operation: 'getWorkspacePreview', email, times: 9, refuse })
  await guest.goto((await newestMail(page, email)).link)
  const decline = button(guest.getByRole('main'), 'Decline')
  await expect(decline).toBeVisible()
  // Once connected, the page reads the summary a second time.
  await guest.waitForLoadState('networkidle')
  const release = await holdBack(guest, /\/preview$/)
  const summaryAsked = guest.waitForRequest(/\/preview$/)
  await guest.evaluate(() => window.dispatchEvent(new Event('visibilitychange')))
  await summaryAsked
  await expect(decline).toBeVisible()
  release()
  await decline.click()
  await expect(guest).toHaveURL(/\/chat$/)
  await expect(panel(page).getByText(email)).toBeHidden()
  await guest.context().close()
})

const MANAGING = [
  'Change',
  'Members pay',
  'Manage models',
  'Copy invitation link',
  'Add members to this workspace',
  'Remove all members',
  'Disable',
]
const OWNING = ['Make admin', 'Make member', 'Remove', 'Delete workspace']
const ACTIONS = [...MANAGING, ...OWNING, 'Leave workspace']

for (const [role, name, offered] of [
  ['the owner', 'mina', [...MANAGING, ...OWNING]],
  ['an admin', 'omid', [...MANAGING, 'Leave workspace']],
  ['a member', 'sara', ['Leave workspace']],
] as [string, string, string[]][]) {
  test(`${role} is offered the actions of that role`, async ({ page }) => {
    await signInQuietly(page, samplePerson(name))
    await page.goto('/en/chat')
    await selector(page).click()
    await page.getByRole('listitem').getByRole('button', { name: 'کارگاه مینا' }).click()
    await expect(selector(page)).toContainText('کارگاه مینا')
    await selector(page).click()
    // In the sidebar and in the switcher.
    await expect(button(page, 'Add members')).toHaveCount(offered.includes('Change') ? 2 : 0)
    await page.keyboard.press('Escape')
    await openPanel(page)
    for (const action of ACTIONS) {
      const control = panel(page)
        .getByRole(action === 'Members pay' ? 'radio' : 'button', {
          // In a list it also says whom it is for.
          name: new RegExp(`^${action}(: .+)?$`),
          disabled: false,
        })
        .first()
      await expect(control, action).toHaveCount(offered.includes(action) ? 1 : 0)
    }
  })
}
