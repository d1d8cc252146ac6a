import { AxeBuilder } from '@axe-core/playwright'
import { expect, type Page, test } from '@playwright/test'
import { fillWorkspace, signedInPerson } from './localService'

/** What would keep someone from using the page: one line for each kind of fault. */
async function seriousFaults(page: Page) {
  const { violations } = await new AxeBuilder({ page }).analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join(' | ')}`)
}

for (const { locale, colorScheme } of [
  { locale: 'fa', colorScheme: 'dark' },
  { locale: 'en', colorScheme: 'light' },
] as const) {
  test(`sign-in, chat and search can be used by everybody (${locale}, ${colorScheme})`, async ({ page }) => {
    await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' })
    await page.goto(`/${locale}/auth/sign-in`)
    await expect(page.locator('input[type="email"]')).toBeVisible()
    expect.soft(await seriousFaults(page)).toEqual([])

    const person = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 3, messages: 4 })
    await page.goto(`/${locale}/chat/${conversationId}`)
    await expect(page.locator('[data-message-id]').last()).toBeVisible()
    await expect(page.locator('[data-conversation-id]').first()).toBeVisible()
    await expect(page.locator('.composer-text')).toBeVisible()
    expect.soft(await seriousFaults(page)).toEqual([])

    await page.keyboard.press('Control+KeyK')
    await page
      .getByRole('dialog')
      .getByRole('combobox')
      .or(page.getByRole('dialog').getByRole('searchbox'))
      .first()
      .fill('Conversation')
    await expect(page.getByRole('dialog').getByText('Conversation 1').first()).toBeVisible()
    expect.soft(await seriousFaults(page)).toEqual([])
  })
}
