import type { Browser, Page } from '@playwright/test'
import { TEST_PASSWORD } from '../service/testing/testPassword.ts'

/** A window of the sample person with the most conversations. */
export async function signInAs(browser: Browser, app: string): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1440, height: 900 } })
  const page = await context.newPage()
  await page.goto(`${app}/en/auth/sign-in`)
  await page.getByLabel('E-mail').fill('mina@zorvan.test')
  await page.getByLabel('Password', { exact: true }).fill(TEST_PASSWORD)
  await page.getByRole('button', { name: /^Sign in/ }).click()
  await page.waitForURL(/\/chat/)
  return page
}
