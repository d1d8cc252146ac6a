import {
  dictateAnswer,
  fillWorkspace,
  holdBack,
  openConnected,
  playMishap,
  signedInPerson,
} from './localService'
import { button, expect, type Page, test } from './test'
import { attachPicture, field, queue } from './writing'

async function press(page: Page, name: string | RegExp) {
  await button(page, name).focus()
  await expect(button(page, name)).toBeFocused()
  await page.keyboard.press('Enter')
}

test('the focus moves on from controls that go away', async ({ page }) => {
  await signedInPerson(page)
  const releaseFavorites = await holdBack(page, '/me/favorite-models')
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()

  // The button that opens the dialog goes with its popover.
  await press(page, 'Brain')
  await press(page, 'Create a Brain')
  await expect(page.getByRole('dialog').getByLabel('Name')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(button(page, 'Brain')).toBeFocused()

  await press(page, /^Choose a model/)
  await press(page, 'Favourite: Alder 4')
  releaseFavorites()
  await press(page, 'Favourite: Cedar Pro')
  await press(page, /^Favourites/)
  await press(page, 'Favourite: Alder 4')
  // Not its button, which a second Enter would press.
  await expect(page.getByRole('listitem').filter({ has: button(page, 'Cedar Pro') })).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(button(page, 'Cedar Pro')).toBeFocused()
})

test('what opens under the focus closes when Tab leaves it, and menus keep the keys', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()

  const workspace = page.getByRole('region', { name: 'Workspace' }).getByRole('button', { expanded: true })
  await press(page, /Owner/)
  await button(page, 'New workspace').focus()
  await page.keyboard.press('Tab')
  await expect(workspace).toBeHidden()

  await press(page, 'Add files')
  await expect(page.getByRole('menuitem').first()).toBeFocused()
  await page.keyboard.press('Control+k')
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByRole('menuitem').first()).toBeFocused()
})

test('the sidebar’s conversations and the looks of a folder are one Tab stop each', async ({ page }) => {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 40, messages: 2 })
  await openConnected(page, '/en/chat')
  const links = page.locator('[data-conversation-id] > a')
  await links.first().focus()
  await dictateAnswer(person, conversationId, 'Yes.')
  await expect(links.first()).toHaveAccessibleName(/^Conversation 1 New/)
  await page.keyboard.press('ArrowDown')
  await expect(links.nth(1)).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(button(page, /^Conversation options/).nth(1)).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(button(page, /^Laboratory/)).toBeFocused()

  await press(page, 'Folders')
  await press(page, 'New folder')
  const name = page.getByRole('textbox', { name: 'Name' })
  await expect(name).toBeFocused()
  await page.keyboard.press('Shift+Tab')
  // Screen readers say the state that a radio has when it gets the focus.
  await page.evaluate(() => {
    const note = ({ target }: FocusEvent) => {
      document.body.dataset.heard = (target as Element).ariaChecked ?? ''
    }
    addEventListener('focusin', note, { once: true })
  })
  await page.keyboard.press('ArrowRight')
  await expect(page.locator('body')).toHaveAttribute('data-heard', 'true')
  await expect(page.getByRole('radio', { name: 'Open folder' })).toBeChecked()
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('radio', { name: 'Orange' })).toBeFocused()
})

test('Alt+T leads to a notice’s button, and a folder is opened, left and deleted by key', async ({
  page,
}) => {
  const { email } = await signedInPerson(page)
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()
  await press(page, 'Folders')
  await press(page, 'New folder')
  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('Recipe')
  await name.press('Enter')
  await press(page, 'Folder options: Recipe')
  await page.getByRole('menuitem', { name: 'Edit' }).press('Enter')
  await playMishap({ operation: 'updateFolder', email, refuse: { status: 500, code: 'UNKNOWN' } })
  await name.fill('Recipes')
  await name.press('Enter')

  const notice = page.getByRole('region', { name: 'Notices Alt+T' })
  await expect(notice.getByRole('button')).toBeVisible()
  await page.locator('.composer-text').focus()
  await page.keyboard.press('Alt+KeyT')
  await expect(notice.getByRole('button', { name: 'Try again' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page.locator('.composer-text')).toBeFocused()
  await button(page, 'New chat').focus()
  await notice.getByRole('button', { name: 'Try again' }).press('Enter')
  await expect(button(page, 'New chat')).toBeFocused()

  await press(page, 'Recipes')
  await expect(button(page, /Back.*Recipes/)).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(button(page, 'Recipes')).toBeFocused()

  await press(page, 'New folder')
  await name.fill('Trips')
  await name.press('Enter')
  // Not a button or the text, where a second Enter would press or send.
  for (const [folder, next] of [
    ['Recipes', 'Trips'],
    ['Trips', 'New folder'],
  ] as const) {
    await press(page, `Folder options: ${folder}`)
    await page.getByRole('menuitem', { name: 'Delete' }).press('Enter')
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).press('Enter')
    await expect(page.getByRole('listitem').filter({ hasText: next })).toBeFocused()
  }
})

test('an editor that loads late leaves the focus to whoever has moved on', async ({ page }) => {
  await signedInPerson(page)
  const asked = page.waitForRequest(/\/assets\/composer-/)
  const release = await holdBack(page, /\/assets\/composer-/)
  await page.goto('/en/chat', { waitUntil: 'commit' })
  await button(page, 'New chat').focus()
  await page.keyboard.press('Tab')
  await asked
  release()
  await expect(page.locator('.composer-text[contenteditable="true"]')).toBeVisible()
  await expect(button(page, 'Search conversations')).toBeFocused()

  const releaseAgain = await holdBack(page, /\/assets\/composer-/)
  await page.reload({ waitUntil: 'commit' })
  await page.locator('[data-composer-placeholder]').click()
  await page.keyboard.press('Control+KeyK')
  await page.keyboard.type('fer')
  releaseAgain()
  await expect(page.locator('.composer-text')).toBeAttached()
  await page.keyboard.type('ry')
  await expect(page.getByRole('combobox')).toHaveValue('ferry')
})

test('who has passed by a toast while signing in can write at once', async ({ page }) => {
  const { email, password } = await signedInPerson(page)
  await page.context().clearCookies()
  await page.goto('/en/auth/sign-in')
  const field = page.getByLabel('Password', { exact: true })
  await page.getByLabel('E-mail').fill(email)
  await field.fill('not this one')
  await field.press('Enter')
  await page.locator('[data-sonner-toast]').focus()
  await field.fill(password)
  await field.press('Enter')
  await expect(page.locator('.composer-text')).toBeFocused()
})

test('a held key and Tab replace nothing in the Regenerate list', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()
  for (const [index, question] of ['First', 'Second'].entries()) {
    await page.keyboard.type(question)
    await page.keyboard.press('Enter')
    await expect(button(page, 'Regenerate')).toHaveCount(index + 1)
  }
  await button(page, 'Regenerate').first().focus()
  await page.keyboard.down('Enter')
  await expect(page.getByRole('combobox', { name: 'Search models' })).toBeFocused()
  // Pressed again without a release, a key repeats.
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Escape')
  await expect(button(page, 'Regenerate').first()).toBeFocused()
  await expect(page.getByRole('article')).toHaveCount(4)
})

test('on a small laptop at 200 %, one can write at once, and reaches the queue behind a long draft', async ({
  page,
}) => {
  await page.setViewportSize({ width: 640, height: 295 })
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 10, messages: 2 })
  await page.goto('/en/chat')
  await expect(field(page)).toBeFocused()
  for (const text of ['demo:hang', 'Second', 'Third']) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await expect(field(page)).toHaveText('')
  }
  await expect(queue(page)).toHaveCount(2)
  await attachPicture(page)
  for (let line = 0; line < 8; line++) await page.keyboard.press('Shift+Enter')
  await page.keyboard.type('A long draft')
  for (const { width, height } of [
    { width: 640, height: 295 },
    { width: 711, height: 354 },
    { width: 911, height: 425 },
  ]) {
    await page.setViewportSize({ width, height })
    for (const name of ['Remove from the queue: 1', 'Edit: 2', /^Remove plan/, 'Send']) {
      // Fails where something covers the button.
      await button(page, name).click({ trial: true })
    }
  }
})

test('on a small laptop at 200 %, a field comes into view with its error', async ({ page }) => {
  await page.setViewportSize({ width: 640, height: 295 })
  await page.goto('/en/auth/sign-up')
  await page.getByLabel('Name').press('Tab')
  await page.keyboard.type('sara')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('E-mail')).toBeFocused()
  const error = page.locator('[data-slot=form-message]', { hasText: 'Enter a full e-mail address' })
  await expect(error).toBeInViewport({ ratio: 0.9 })
})

test.describe('in a window of 1280 × 1024 at 400 %', () => {
  test.use({ viewport: { width: 320, height: 256 } })

  test('the sidebar shows its conversations, keeps the focus and closes with Escape', async ({ page }) => {
    const { uid } = await signedInPerson(page)
    await fillWorkspace({ uid, conversations: 10, messages: 2 })
    await page.goto('/en/chat')
    await expect(page.locator('.composer-text')).toBeFocused()
    await button(page.getByRole('main'), 'Show or hide the sidebar').press('Enter')
    const sidebar = page.getByRole('complementary')
    const third = sidebar.getByRole('link', { name: 'Conversation 3' })
    await third.scrollIntoViewIfNeeded()
    await expect(third).toBeInViewport({ ratio: 1 })

    await third.focus()
    for (let presses = 0; presses < 16; presses++) {
      await page.keyboard.press('Tab')
      await expect(page.getByRole('main').locator(':focus')).toHaveCount(0)
    }
    await third.focus()
    await page.keyboard.press('Escape')
    await expect(sidebar).not.toBeInViewport()
    await expect(button(page, 'Show or hide the sidebar').last()).toBeFocused()

    await page.keyboard.press('Enter')
    await expect(sidebar).toBeInViewport()
    await page.keyboard.press('Control+Shift+KeyO')
    await expect(page.locator('.composer-text')).toBeFocused()
  })

  test('Shift+Tab leads from a list’s first entry to its last and shows it', async ({ page }) => {
    await signedInPerson(page)
    await page.goto('/en/chat')
    await expect(page.locator('.composer-text')).toBeFocused()
    await page.keyboard.press('Control+Comma')
    const settings = page.getByRole('dialog', { name: 'Settings' })
    await expect(settings.getByRole('button', { name: 'Profile' })).toBeFocused()
    await page.keyboard.press('Shift+Tab')
    const last = settings.getByRole('link', { name: 'Send feedback' })
    await expect(last).toBeFocused()
    await expect(last).toBeInViewport()
  })
})
