import type { Browser, Page } from '@playwright/test'
import { TEST_PASSWORD } from '../service/testing/testPassword.ts'
import { withoutCoachMarks } from '../tests/withoutCoachMarks.ts'

export interface Account {
  email: string
  password: string
}

/** The sample person with the most conversations. */
const mina: Account = { email: 'mina@zorvan.test', password: TEST_PASSWORD }

export async function signInAs(browser: Browser, app: string, person = mina): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 1440, height: 900 },
    storageState: withoutCoachMarks(app),
  })
  // Functions sent to the page were compiled with this call in them.
  await context.addInitScript('globalThis.__name = (value) => value')
  const page = await context.newPage()
  await page.goto(`${app}/en/auth/sign-in`)
  await page.getByLabel('E-mail').fill(person.email)
  await page.getByLabel('Password', { exact: true }).fill(person.password)
  await page.getByRole('button', { name: /^Sign in/ }).click()
  await page.waitForURL(/\/chat/)
  return page
}
