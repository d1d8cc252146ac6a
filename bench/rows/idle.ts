/*
 * Loads three screens one after another on the same page and reports which share of the time the
 * main thread works while they are left alone. Loading is kept out by waiting before the first of
 * two readings, whose difference counts.
 */
import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { watchThread } from '../threadTime.ts'

/** Late chunks have loaded and entrances have ended by then. */
const SETTLE_MS = 4000
const WATCHED_MS = 4000

/** The main thread's load while nobody does anything. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  const conversationId = await fillWorkspace({ uid: person.uid, conversations: 40, messages: 40 })
  const page = await signIn(person)
  const screens = {
    'new chat': '/chat',
    conversation: `/chat/${conversationId}`,
    settings: '/chat#settings',
  }

  const rows = []
  for (const [name, path] of Object.entries(screens)) {
    await page.goto(`${app}/en${path}`)
    const measured = await busyPercent(page)
    // Leaving the app ends what still runs there, so the next screen starts with a full load.
    await page.goto('about:blank')
    rows.push({ what: `main thread while nobody does anything, ${name}`, measured, budget: 5, unit: '%' })
  }
  await page.close()
  return rows
}

async function busyPercent(page: Page) {
  const workedMs = await watchThread(page)
  await page.waitForTimeout(SETTLE_MS)
  const before = await workedMs()
  await page.waitForTimeout(WATCHED_MS)
  // 200 ms of work within the 4,000 would be 5 %, just the budget.
  return (100 * ((await workedMs()) - before)) / WATCHED_MS
}
