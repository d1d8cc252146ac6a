import { expect, type Page } from '@playwright/test'

export interface Person {
  name: string
  email: string
  password: string
}

let count = 0

/** Someone the service doesn't know yet. */
export function newPerson(name = 'Sara'): Person {
  const email = `${name.toLowerCase()}-${Date.now().toString(36)}-${process.pid}-${count++}@example.com`
  return { name, email, password: `${name}-secret-1` }
}

export const serviceUrl = (path: string) =>
  `http://127.0.0.1:${Number(process.env.ZORVAN_PORT ?? 5100) + 6}${path}`

/** Fills the sign-up page and waits until the account is there. */
export async function signUp(page: Page, person: Person = newPerson(), query = '') {
  await page.goto(`/en/auth/sign-up${query}`)
  await page.getByLabel('Name').fill(person.name)
  await page.getByLabel('E-mail').fill(person.email)
  await page.getByLabel('Password', { exact: true }).fill(person.password)
  await page.getByLabel('Repeat password').fill(person.password)
  await page.getByRole('button', { name: 'Create an account' }).click()
  await expect(page.getByRole('heading', { name: 'Your account is ready' })).toBeVisible()
  return person
}

/** Fills the sign-in page that is open. */
export async function signIn(page: Page, { email, password }: Pick<Person, 'email' | 'password'>) {
  await page.getByLabel('E-mail').fill(email)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: /^Sign in/ }).click()
}

/** Signs out from the settings of the chat page that is open. `unsent` messages are deleted after a question. */
export async function signOut(page: Page, { unsent = 0, unsaved = '' } = {}) {
  await page.getByRole('region', { name: 'Profile' }).getByRole('button').click()
  const button = page.getByRole('button', { name: 'Sign out' })
  await button.click()
  if (unsent || unsaved) {
    await expect(page.getByRole('alertdialog')).toContainText(unsaved || `${unsent} message`)
    await page.getByRole('alertdialog').locator(button).click()
  }
  await expect(page).toHaveURL(/\/auth\/sign-in/)
}
