import { expect, type Page, test } from '@playwright/test'
import { fillWorkspace, signedInPerson } from './localService'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

async function press(page: Page, name: string | RegExp) {
  await button(page, name).focus()
  await page.keyboard.press('Enter')
}

test('the focus moves on from controls that go away', async ({ page }) => {
  await signedInPerson(page)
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
  await press(page, 'Favourite: Cedar Pro')
  await press(page, /^Favourites/)
  await press(page, 'Favourite: Alder 4')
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
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 40, messages: 2 })
  await page.goto('/en/chat')
  const links = page.locator('[data-conversation-id] > a')
  await links.first().focus()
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
  await page.keyboard.press('ArrowRight')
  await expect(page.getByRole('radio', { name: 'Open folder' })).toBeChecked()
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('radio', { name: 'Orange' })).toBeFocused()
})
