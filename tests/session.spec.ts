import { expect, test } from '@playwright/test'
import { serviceUrl, signIn, signUp } from './people'

test('someone signs up, reads the code in the outbox, stays in after a reload and signs in again', async ({
  page,
}) => {
  const person = await signUp(page)
  await page.goto(serviceUrl('/outbox'))
  await expect(page.locator(`[data-to="${person.email}"] .code`)).toHaveText(/^\d{6}$/)

  await page.goto('/chat')
  await expect(page).toHaveURL(/\/chat$/)
  await page.reload()
  await expect(page).toHaveURL(/\/chat$/)

  await page.context().clearCookies()
  await page.goto('/en/chat/some-conversation?x=1#settings')
  await expect(page).toHaveURL(/\/auth\/sign-in\?returnTo=/)
  await signIn(page, person)
  await expect(page).toHaveURL(/\/chat\/some-conversation\?x=1#settings$/)
})
