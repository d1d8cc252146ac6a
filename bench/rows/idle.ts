import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { watchThread } from '../threadTime.ts'

/** Late chunks have loaded and entrances have ended by then. */
const SETTLE_MS = 4000
const WATCHED_MS = 4000

/** The main thread's load while nobody does anything. */
export const measure: Measure = async ({ app, browser, signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  const conversationId = await fillWorkspace({ uid: person.uid, conversations: 40, messages: 40 })
  const member = await signIn(person)
  const visitor = await browser.newPage({ viewport: { width: 1440, height: 900 } })
  const screens: [name: string, page: Page, path: string][] = [
    ['new chat', member, '/chat'],
    ['conversation', member, `/chat/${conversationId}`],
    ['settings', member, '/chat#settings'],
    ['sign-in', visitor, '/auth/sign-in'],
  ]

  const rows = []
  for (const [name, page, path] of screens) {
    await page.goto(`${app}/en${path}`)
    const measured = await busyPercent(page)
    await page.goto('about:blank')
    rows.push({ what: `main thread while nobody does anything, ${name}`, measured, budget: 5, unit: '%' })
  }
  await Promise.all([member.close(), visitor.close()])
  return rows
}

async function busyPercent(page: Page) {
  const workedMs = await watchThread(page)
  await page.waitForTimeout(SETTLE_MS)
  const before = await workedMs()
  await page.waitForTimeout(WATCHED_MS)
  return (100 * ((await workedMs()) - before)) / WATCHED_MS
}
