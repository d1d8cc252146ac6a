import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'

/** What must arrive before a page is of use. */
export const measure: Measure = async ({ browser, app, signIn }) => {
  const visitor = await browser.newPage()
  const signInBytes = await scriptBytes(visitor, async () => {
    await visitor.goto(`${app}/auth/sign-in`)
    await visitor.locator('input[type="email"]').waitFor()
  })
  const person = await signIn()
  const address = await openConversation(person, app)
  const reader = await person.context().newPage()
  const conversationBytes = await scriptBytes(reader, async () => {
    await reader.goto(address)
    await reader.locator('[data-message-id]').last().waitFor()
  })
  return [
    { what: 'JavaScript before sign-in, gzip', measured: signInBytes / 1024, budget: 170, unit: 'KB' },
    {
      what: 'JavaScript before a conversation, gzip',
      measured: conversationBytes / 1024,
      budget: 350,
      unit: 'KB',
    },
  ]
}

async function openConversation(page: Page, app: string) {
  await page.goto(`${app}/chat`)
  await page.locator('a[href^="/chat/"]').first().click()
  await page.locator('[data-message-id]').last().waitFor()
  return page.url()
}

async function scriptBytes(page: Page, visit: () => Promise<void>) {
  const scripts = new Map<string, Promise<number>>()
  page.on('response', (response) => {
    if (!/\.js(\?|$)/.test(response.url())) return
    scripts.set(
      response.url(),
      response.body().then((body) => gzipSync(body).length),
    )
  })
  await visit()
  const sizes = await Promise.all(scripts.values())
  return sizes.reduce((sum, size) => sum + size, 0)
}
