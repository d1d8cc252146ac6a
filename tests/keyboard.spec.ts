import { expect, type Page, test } from '@playwright/test'
import { signedInPerson } from './localService'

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
  await press(page, 'No memory')
  await press(page, 'Create a Brain')
  await expect(page.getByRole('dialog').getByLabel('Name')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(button(page, 'No memory')).toBeFocused()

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
