import { apiOf, fillWorkspace, playMishap, signedInPerson } from './localService'
import { expect, type Page, test } from './test'

const REFUSAL = { status: 500, code: 'INTERNAL' }

const field = (page: Page) => page.locator('.composer-text')
const menu = (page: Page) => page.getByRole('listbox', { name: 'Commands' })
const row = (page: Page, name: RegExp) => menu(page).getByRole('option', { name })
const activeRow = (page: Page) => menu(page).getByRole('option', { selected: true })

/** Types on without clicking: the focus has to be back in the editor after each command. */
async function run(page: Page, command: string) {
  await expect(field(page)).toBeFocused()
  await page.keyboard.type(`/${command}`)
  await page.keyboard.press('Enter')
}

async function openConversation(page: Page) {
  const person = await signedInPerson(page)
  const ids = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  await page.goto(`/en/chat/${ids.conversationId}`)
  await expect(page.locator('[data-message-id]').first()).toBeVisible()
  await field(page).click()
  return { ...person, ...ids }
}

test('the menu runs commands, gives reasons, and leaves other slashes alone', async ({ page }) => {
  await signedInPerson(page)
  await page.emulateMedia({ colorScheme: 'light' })
  await page.goto('/en/chat')
  // Enter comes before the menu has loaded.
  await run(page, 'theme')
  await expect(page.locator('html')).toHaveClass(/dark/)
  await expect(field(page)).toHaveText('')

  await page.keyboard.type('/')
  await expect(row(page, /^Rename/)).toContainText('Open a conversation first')
  await expect(activeRow(page)).toContainText('Change model')
  await expect(menu(page), 'a command without its texts').not.toContainText('slash-commands.')
  await page.keyboard.press('ArrowUp')
  await expect(activeRow(page)).toContainText('Guides and answers')
  await expect(field(page)).toHaveAttribute(
    'aria-activedescendant',
    (await activeRow(page).getAttribute('id'))!,
  )
  await page.keyboard.type('del')
  await page.keyboard.press('Enter')
  await expect(menu(page).getByRole('option')).toHaveCount(1)
  await expect(field(page)).toHaveText('/del')
  await page.keyboard.press('Escape')
  await expect(field(page)).not.toHaveAttribute('aria-controls')

  await field(page).fill('my draft')
  await page.keyboard.press('Home')
  await page.keyboard.type('/models')
  await expect(activeRow(page)).toContainText('All models')
  for (const _ of 'models') await page.keyboard.press('Backspace')
  await page.keyboard.type('wid')
  await row(page, /^Chat width.*Compact/).click()
  await expect(field(page)).toHaveText('my draft')
  expect(await page.evaluate(() => localStorage.getItem('chatPreferredWidth'))).toBe('expanded')
  await page.keyboard.press('Home')
  await page.keyboard.type('/theme')
  await expect(activeRow(page)).toContainText('Switch theme')
  await Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')])
  await expect(field(page), 'a second Enter sends the draft').toHaveText('my draft')

  await field(page).clear()
  await field(page).evaluate((element) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', '/theme')
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await page.keyboard.press('Enter')
  await expect(page.locator('[data-message-id]').first()).toContainText('/theme')

  await run(page, 'language')
  await expect(page.locator('html')).toHaveAttribute('lang', /^ar/)
  await expect.poll(async () => (await apiOf(page).getCurrentUserProfile()).locale).toMatch(/^ar/)
})

test('a conversation is renamed, exported, moved and pinned from the keyboard', async ({ page }) => {
  const { email, workspaceId } = await openConversation(page)
  const dialog = page.getByRole('dialog')

  await run(page, 'rename')
  await expect(dialog.getByRole('textbox')).toBeFocused()
  await page.keyboard.type('Garden plans\n')
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Garden plans')

  await run(page, 'export')
  const download = page.waitForEvent('download')
  await dialog.getByRole('button', { name: 'Markdown' }).press('Enter')
  expect((await download).suggestedFilename()).toMatch(/^Garden.plans\.md$/)

  await playMishap({ operation: 'prioritizeConversation', email, refuse: REFUSAL })
  await run(page, 'pin')
  await expect(page.locator('[data-sonner-toast][data-type=error]')).toBeVisible()
  await run(page, 'pin')
  await run(page, 'pin')
  await expect(row(page, /^Pin/)).toContainText('Already pinned')
  await field(page).clear()

  await apiOf(page).createFolder({
    workspaceId,
    name: 'Outdoors',
    iconName: 'icon-[solar--heart-bold]',
    iconColor: '#F97316',
  })
  await page.keyboard.type('/move')
  await expect(activeRow(page)).toContainText('Move to folder')
  await page.keyboard.press('Tab')
  await dialog.getByRole('button', { name: 'Outdoors' }).press('Enter')
  await expect(dialog).toBeHidden()
  await expect(field(page)).toBeFocused()
})

test('a refused delete keeps the conversation and its draft', async ({ page }) => {
  const { email, conversationId } = await openConversation(page)
  await playMishap({ operation: 'deleteConversation', email, refuse: REFUSAL })
  await page.keyboard.type('unsent words')
  await page.keyboard.press('Home')
  await run(page, 'delete')
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.locator('[data-sonner-toast][data-type=error]')).toBeVisible()
  await page.locator(`a[href$="${conversationId}"]`).click()
  await expect(field(page)).toHaveText('unsent words')
})

test('the Council offers its own commands', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/laboratory/council')
  await page.getByRole('button', { name: 'Get started' }).click()
  await field(page).click()
  await page.keyboard.type('/')
  await expect(row(page, /^New Council/)).toContainText('You are already here')
  await expect(row(page, /^(Change model|Add members|Move to folder|Research setup)/)).toHaveCount(0)
  await row(page, /^Change the Council/).click()
  await expect(page.getByRole('list', { name: 'Council presets' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(field(page)).toBeFocused()
})

test('on a new chat the menu stays below the header and shows its active row', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await field(page).click()
  await page.keyboard.type('/')
  await expect(activeRow(page)).toBeInViewport({ ratio: 0.9 })
  const selector = (await page.getByRole('button', { name: /Auto Balanced/ }).boundingBox())!
  expect((await menu(page).boundingBox())!.y).toBeGreaterThan(selector.y + selector.height)

  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').locator('input')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(field(page)).toBeFocused()
})

test('a phone offers only the choices that its settings have', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signedInPerson(page)
  await page.goto('/en/chat')
  await field(page).click()
  await page.keyboard.type('/')
  await expect(row(page, /^Message tools/)).toBeEnabled()
  await expect(row(page, /^(Chat width|Chat background|Sidebar|Message index)/)).toHaveCount(0)
})
