import { apiOf, fillUsage, fillWorkspace, holdBack, playMishap, signedInPerson } from './localService'
import { serviceUrl, signOut } from './people'
import { button, expect, type Page, pressByEar, test } from './test'

const REFUSAL = { status: 403, code: 'INTERNAL_ERROR' }

async function choose(page: Page, select: string, option: string) {
  await page.getByRole('combobox', { name: select }).click()
  await page.getByRole('listbox', { name: select }).getByRole('option', { name: option }).click()
}

test('a person renames themselves, hides their name and is told of a failed sign-out', async ({ page }) => {
  await signedInPerson(page)
  const release = await holdBack(page, '/me')
  await page.goto('/en/chat')
  const sidebarProfile = page.locator('section[aria-label="Profile"]').first()
  // The name arrives during the press.
  await sidebarProfile.getByRole('button').hover({ position: { x: 80, y: 20 } })
  await page.mouse.down()
  release()
  await expect(sidebarProfile).toContainText('Sara')
  await page.mouse.up()

  await button(page, 'Change').click()
  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('n'.repeat(101))
  await name.press('Enter')
  await expect(page.getByText('The name must have 1 to 100 characters.')).toBeVisible()
  await expect(name).toHaveValue('n'.repeat(101))
  await name.fill('  Nava ')
  await name.press('Enter')
  await expect(button(page, 'Change')).toBeFocused()
  await expect(sidebarProfile).toContainText('Nava')

  await page.getByRole('switch', { name: 'Hide personal information' }).click()
  // The first workspace bears the person's name.
  await expect(page.locator('body')).not.toContainText(/Sara|Nava|zorvan\.test/)

  await page.route(serviceUrl('/auth/sign-out'), (route) => route.abort(), { times: 1 })
  await button(page, 'Sign out').click()
  await expect(page.getByText('No answer came from the service')).toBeVisible()
  await button(page, 'Sign out').click()
  await expect(page).not.toHaveURL(/\/chat|#settings/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('the address chooses tab and frame', async ({ page }) => {
  await page.goto('/en/auth/sign-in#settings/usage')
  await expect(page.getByRole('dialog').getByRole('link', { name: 'Sign in' })).toHaveAttribute(
    'href',
    '/auth/sign-in',
  )

  await signedInPerson(page)
  for (const tab of ['nonsense', 'about']) {
    await page.goto(`/en/chat#settings/${tab}`)
    await expect(button(page, 'Sign out')).toBeVisible()
  }
  await page.goto('/en/chat?page=hotkeys&keep=1#settings')
  await expect(page).toHaveURL(/\/chat\?keep=1#settings\/hotkeys$/)

  await button(page, 'Contact support').click()
  await expect(page.getByRole('dialog', { name: 'Support' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: 'Settings' })).toBeVisible()

  await page.setViewportSize({ width: 767, height: 800 })
  await expect(page.getByRole('dialog', { name: 'Keyboard shortcuts' })).toContainText('Desktop only')
  // On a cold link both drawers open at once, and the tab's must stay readable for screen readers.
  await page.reload()
  await expect(button(page, 'Back')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/#settings$/)
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Profile/ })
    .click()
  await button(page, 'Sign out').click()
  await expect(page).not.toHaveURL(/\/chat|#settings/)
})

test('the sidebar tells how many stars are left, and leads to what was spent', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  const stars = page.getByRole('link', { name: 'Stars left: 3,250' })
  await stars.click()
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Usage' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(stars).toBeFocused()
  await page.locator('.composer-text').fill('Hello')
  await page.keyboard.press('Enter')
  await page.getByRole('link', { name: 'Stars left: 3,247' }).click({ timeout: 20_000 })
  await expect(page.getByText(/^\s*Total\s*3\s*$/)).toBeVisible()
})

test('on a phone, a cold link to a tab leaves its drawer to screen readers', async ({ page }) => {
  await signedInPerson(page)
  await page.setViewportSize({ width: 390, height: 800 })
  await page.goto('/en/chat#settings/preferences')
  await expect(page.locator('[data-drawer][data-nested]')).toHaveAttribute('aria-hidden', 'true')
  await page.getByRole('dialog', { name: 'Preferences' }).getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('dialog', { name: 'Settings' })).not.toHaveAttribute('data-nested')
})

test('the chat follows theme, font and width at once', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await page.addInitScript(() => localStorage.setItem('chatPreferredWidth', 'huge'))
  await page.goto(`/en/chat/${conversationId}#settings/preferences`)
  const answer = page.locator('[data-message-id]').last()
  await expect(page.getByRole('radio', { name: 'Compact' })).toBeChecked()

  await page.getByRole('radio', { name: 'Dark' }).click()
  await expect(page.locator('html')).toHaveClass(/dark/)
  await choose(page, 'Chat font', 'Rubik')
  await expect(answer.getByText('Message 2.')).toHaveCSS('font-family', /Rubik/)
  await page.getByRole('radio', { name: 'Expanded' }).click()
  await expect.poll(async () => (await answer.boundingBox())!.width).toBeGreaterThan(800)

  await page.getByRole('combobox', { name: 'Code theme' }).click()
  await expect(page.getByRole('combobox', { name: 'Search' })).toBeFocused()
  await page.keyboard.type('nord')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('combobox', { name: 'Code theme' })).toHaveText('Nord')
})

test.describe('by touch', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } })

  test('a tap on the label of a list opens it', async ({ page }) => {
    await signedInPerson(page)
    await page.goto('/en/chat#settings/preferences')
    await page.getByText('Code theme', { exact: true }).tap()
    await expect(page.getByRole('listbox', { name: 'Code theme' })).toBeVisible()
  })
})

test('a chosen language stays, follows to another device, and yields to the address', async ({ page }) => {
  const { email } = await signedInPerson(page)
  const html = page.locator('html')
  const profileLocale = async () => (await apiOf(page).getCurrentUserProfile()).locale
  await page.goto('/en/chat#settings/preferences')
  await expect.poll(profileLocale).toBe('en-US')

  await playMishap({ operation: 'updateCurrentUser', email, refuse: REFUSAL })
  await choose(page, 'Language', '日本語')
  await expect(page.locator('[data-sonner-toast]')).toBeVisible()
  await expect(html).toHaveAttribute('lang', 'en-US')

  // A change of mind, while the texts of the first choice are still loading.
  const release = await holdBack(page, /\/assets\//)
  await choose(page, 'Language', 'Tiếng Việt')
  await expect.poll(profileLocale).toBe('vi-VN')
  await choose(page, 'Language', 'English')
  release()
  await choose(page, 'Language', 'Español')
  await expect(page.getByRole('heading', { name: 'Preferencias' })).toBeVisible()
  await expect.poll(profileLocale).toBe('es-ES')

  await page.context().clearCookies({ name: 'ombrix-locale' })
  await page.reload()
  await expect(html).toHaveAttribute('lang', 'es-ES')

  await page.goto('/fa/chat#settings/preferences')
  await expect(page.getByRole('combobox', { name: 'زبان' })).toHaveText('فارسی')
  const nextVisit = await page.context().newPage()
  await nextVisit.route('**/assets/*.js', (route) => route.abort())
  await nextVisit.goto('/chat')
  await expect(nextVisit.locator('html')).toHaveAttribute('lang', 'es-ES')
})

test('instructions keep what is typed during a save and reach the answer', async ({ page }) => {
  const { email } = await signedInPerson(page)
  await page.goto('/en/chat#settings/instructions')
  await page.getByRole('textbox', { name: 'Nickname' }).fill('Captain')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('textbox', { name: 'Occupation' })).toBeFocused()
  await pressByEar(button(page, 'Add Witty'))
  await expect(page.getByLabel('The assistant’s traits')).toBeFocused()
  await page.keyboard.type('witty')
  await page.keyboard.press('Enter')
  await page.keyboard.type(' Dry')
  await button(page, 'Add Curious').click()

  const release = await holdBack(page, '/me/instructions')
  await button(page, 'Enable').click()
  await page.getByRole('textbox', { name: 'Occupation' }).fill('Baker')
  release()
  await expect(page.getByText('Your instructions are saved.')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('textbox', { name: 'Occupation' })).toHaveValue('Baker')
  await expect(page.getByText('Unsaved changes')).toBeVisible()
  await expect(page.getByLabel('The assistant’s traits')).toHaveValue('')
  await playMishap({ operation: 'updateCurrentUserCustomInstructions', email, refuse: REFUSAL })
  await pressByEar(button(page, 'Disable'))
  await expect(page.locator('[data-sonner-toast]')).toBeVisible()
  await expect(button(page, 'Disable')).toBeVisible()
  await expect(page.getByRole('region', { name: 'Chat instructions' })).toBeFocused()
  expect(await apiOf(page).getCurrentUserCustomInstructions()).toEqual({
    callName: 'Captain',
    occupation: '',
    traits: ['Witty', 'Curious', 'Dry'],
    extra: '',
    active: true,
  })

  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.locator('.composer-text').fill('Who am I?')
  await page.locator('.composer-text').press('Enter')
  await expect(page.getByText('Hello, Captain.').first()).toBeVisible({ timeout: 20_000 })
})

test('instructions from two windows and another device are saved together', async ({ page, context }) => {
  await signedInPerson(page)
  const api = apiOf(page)
  const other = await context.newPage()
  for (const window of [page, other]) await window.goto('/en/chat#settings/instructions')
  const extra = page.getByRole('textbox', { name: 'Anything more to add' })
  await page.getByRole('textbox', { name: 'Nickname' }).fill('Captain')
  await extra.fill('Half a sen')
  await page.keyboard.press('Escape')
  const none = { callName: '', occupation: '', traits: [], extra: '', active: true }
  await api.updateCurrentUserCustomInstructions({ ...none, extra: 'Be brief.', traits: ['Dry'] })
  await other.getByRole('textbox', { name: 'Occupation' }).fill('Baker')
  await button(other, 'Add Witty').click()
  await button(other, 'Save').click()
  await expect(other.getByText('Unsaved changes')).toBeHidden()
  await expect(other.getByRole('textbox', { name: 'Anything more to add' })).toHaveValue('Be brief.')

  await page.goto('/en/chat#settings/instructions')
  await expect(page.getByRole('textbox', { name: 'Nickname' })).toHaveValue('Captain')
  await button(page, 'Disable').click()
  await expect(extra).toHaveValue('Be brief.')
  await expect(page.getByRole('alert')).toContainText('Half a sen')
  expect(await api.getCurrentUserCustomInstructions()).toEqual({
    callName: 'Captain',
    occupation: 'Baker',
    traits: ['Dry', 'Witty'],
    extra: 'Be brief.',
    active: false,
  })

  await extra.fill('Mine')
  await api.updateCurrentUserCustomInstructions({ ...none, extra: 'Theirs' })
  await button(page, 'Save').click()
  await expect(page.getByRole('alert')).toContainText('Theirs')
  await expect(button(page, 'Use this version')).toBeInViewport()
  expect((await api.getCurrentUserCustomInstructions()).extra).toBe('Theirs')
})

test('what two windows have typed into the same form outlives both', async ({ page, context }) => {
  await signedInPerson(page)
  const letter = (window: Page) => window.getByRole('textbox', { name: 'Message', exact: true })
  const open = (window: Page) => window.goto('/en/chat#support')
  const other = await context.newPage()
  await open(page)
  await letter(page).fill('I can’t find my files')
  await open(other)
  await expect(letter(other)).toHaveValue('I can’t find my files')
  await letter(other).fill('The invoice is wrong')
  // Unlike a window that closes, one that leads elsewhere has stored its texts by then.
  for (const window of [page, other]) await window.goto('/emergency.html')
  for (const window of [page, other]) await window.close()
  const next = await context.newPage()
  await open(next)
  await expect(letter(next)).toHaveValue('The invoice is wrong')
  await letter(next).fill('')
  await next.reload()
  await expect(letter(next)).toHaveValue('I can’t find my files')
})

test('deleting files skips none, and a refused delete puts its file back', async ({ page }) => {
  const { email } = await signedInPerson(page)
  const api = apiOf(page)
  for (let index = 0; index < 33; index++) {
    await api.uploadAttachmentFile({ file: new File(['text'], `note-${index}.txt`, { type: 'text/plain' }) })
  }
  await page.goto('/en/chat#settings/attachments')
  const rows = page.locator('section[aria-label="Attachments"] li')
  async function remove(index: number) {
    await rows.nth(index).getByRole('button', { name: 'Delete' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  }

  const other = await page.context().newPage()
  await other.goto('/en/chat#settings/attachments')
  await expect(other.getByText('33 files')).toBeVisible()
  await expect(rows).toHaveCount(30)
  await remove(0)
  for (const window of [page, other]) await expect(window.getByText('32 files')).toBeVisible()
  await other.close()
  await button(page, 'Load more').click()
  await expect(rows).toHaveCount(32)

  const before = await rows.allTextContents()
  await playMishap({ operation: 'deleteAsset', email, refuse: REFUSAL })
  await remove(30)
  await expect(page.locator('[data-sonner-toast]')).toBeVisible()
  await expect(rows).toHaveText(before)
  await remove(30)
  await expect(rows).toHaveText(before.toSpliced(30, 1))
})

test('search is rebound against a conflict', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat#settings/hotkeys')
  const search = button(page, /shortcut for Search conversations/)
  async function record(keys: string) {
    await search.click()
    await page.keyboard.press(keys)
  }

  await button(page, /shortcut for New chat/).click()
  await record('Escape')
  await expect(search).toHaveAccessibleName(/Ctrl K$/)
  await record('Shift+KeyJ')
  await expect(page.getByText('A shortcut needs Ctrl, Alt or Meta.')).toBeVisible()
  await record('Control+Comma')
  await expect(page.getByText('“Open settings” already uses these keys.')).toBeVisible()
  await button(page, 'Replace').click()
  await expect(button(page, /shortcut for Open settings/)).toHaveText('Not set')

  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.keyboard.press('Control+Comma')
  await expect(page).toHaveURL(/#search$/)
})

test('ninety days of usage are drawn, sorted and summed', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  await fillUsage({ uid, records: 14 })
  await page.goto('/en/chat#settings/usage')
  await choose(page, 'Period', 'Last 3 months')
  await expect(page.getByRole('table')).toHaveAttribute('aria-rowcount', '15')

  await page.getByRole('slider').hover({ position: { x: 45, y: 100 } })
  await expect(page.locator('[data-slot="chart-tooltip"]')).toHaveText(/Stars used\s*0$/)

  await page.getByRole('tab', { name: 'By feature' }).click()
  await button(page, 'Stars used').click()
  await expect(page.getByRole('row').nth(1)).toHaveText(/Model 0\s*5/)
  await expect(page.getByText(/^\s*Total\s*41\s*$/)).toBeVisible()
})

test('support answers a ticket, and the next person finds nothing of it', async ({ page }) => {
  test.slow()
  const { email } = await signedInPerson(page, 'سارا')
  await page.goto('/en/chat#support')
  const text = page.getByRole('textbox', { name: 'Message', exact: true })
  const question = 'The export is empty.\n\n--- Diagnostics (after 3 characters) ---\nPage: /mine'
  await text.fill('a'.repeat(19))
  await expect(button(page, 'Send to support')).toBeDisabled()
  await text.fill(question)
  const other = await page.context().newPage()
  await other.goto('/en/chat#support')
  const copy = other.getByRole('textbox', { name: 'Message', exact: true })
  await expect(copy).toHaveValue(question)
  await playMishap({ operation: 'sendSupportMessage', email, refuse: REFUSAL })
  await button(page, 'Send to support').click()
  await expect(page.getByText('The message wasn’t sent.')).toBeVisible()
  await button(page, 'Send to support').click()

  await expect(copy).toHaveValue('')
  await other.close()
  const thread = page.getByRole('log', { name: 'Support' })
  await expect(thread).toContainText('This sample reply is automatic', { timeout: 20_000 })
  await expect(thread).toContainText('Page: /mine')
  await expect(thread).not.toContainText(/User ID|only for the staff/)
  await expect.poll(async () => (await apiOf(page).getSupportTickets()).results[0]!.unread_count).toBe(0)
  const reply = page.getByRole('textbox', { name: 'Write a reply' })
  await reply.fill('Thank you')
  await reply.press('Enter')
  await expect(thread.getByText('Thank you', { exact: true })).toBeVisible()
  await expect(reply).toHaveValue('')
  const ticketHash = new URL(page.url()).hash

  await button(page, 'All requests').click()
  await expect(text).toHaveValue('')
  await apiOf(page).sendSupportMessage({ ticketId: ticketHash.split('/')[1]!, content: 'Sent from my phone' })
  await expect(page.getByText(/unread message/)).toBeVisible({ timeout: 20_000 })
  await text.fill('A secret that was never sent')
  await page.keyboard.press('Escape')
  await signOut(page, { unsaved: 'Unsaved text' })
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('secret')

  await signedInPerson(page)
  await page.goto(`/en/chat${ticketHash}`)
  await expect(page.getByText('This support conversation wasn’t found.')).toBeVisible()
  await button(page, 'All requests').click()
  await expect(page.getByText('You haven’t written to us yet.')).toBeVisible()
})

test('a blocked support desk offers e-mail and another try', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat?support=blocked#support')
  await expect(page.getByRole('link', { name: 'Send an e-mail' })).toBeVisible({ timeout: 20_000 })
  await page.evaluate(() => history.replaceState(history.state, '', '/chat#support'))
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Retry|Try again/ })
    .click()
  await expect(button(page, 'Send to support')).toBeVisible()
})
