/*
 * Measures the settings in three steps on one page: opening them, changing preferences and showing
 * a large usage table. They are opened and closed once beforehand, so that loading their code
 * doesn't count. The first two steps add up the thread's work until a frame has passed, the last
 * looks for its longest single task.
 */
import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { longestTask, watchThread } from '../threadTime.ts'

/** The settings over a conversation of 600 messages. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace, fillUsage }) => {
  const person = await createPerson()
  const conversationId = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 600 })
  await fillUsage({ uid: person.uid, records: 5000 })
  const page = await signIn(person)
  await page.goto(`${app}/chat/${conversationId}#settings`)
  const signOut = page.getByText('Sign out')
  await signOut.waitFor()
  // The timed opening needs closed settings, and waiting until they are gone keeps the closing out
  // of it.
  await page.keyboard.press('Escape')
  await signOut.waitFor({ state: 'detached' })

  const workOf = await watchWork(page)
  const opening = await workOf(async () => {
    await page.keyboard.press('Control+Comma')
    await signOut.waitFor()
  })

  await page.getByRole('button', { name: 'Preferences' }).click()
  const changes: number[] = []
  for (const option of ['Dark', 'Expanded', 'Island']) {
    const card = page.locator(`[role="radio"][aria-label="${option}"]`)
    await card.scrollIntoViewIfNeeded()
    // A dispatched event skips the pointer movement and the checks of a real click, whose work
    // would count as the page's. Scrolling is done before for the same reason.
    changes.push(await workOf(() => card.dispatchEvent('click')))
  }

  await page.getByRole('button', { name: 'Usage' }).click()
  // The list of periods is opened ahead of the measurement, which starts with the choice.
  await page.getByRole('combobox', { name: 'Period' }).click()
  const usage = await longestTask(page, async () => {
    await page.getByRole('option', { name: 'Last 3 months' }).click()
    // The 5,000 records and one header row.
    await page.locator('[aria-rowcount="5001"]').waitFor()
    await page.getByRole('button', { name: 'Feature' }).click()
  })

  return [
    { what: 'opening settings, once loaded', measured: opening, budget: 150, unit: 'ms' },
    {
      what: 'a preference shows, 600 messages open',
      measured: Math.max(...changes),
      budget: 100,
      unit: 'ms',
    },
    { what: 'longest task with 5,000 usage records', measured: usage, budget: 100, unit: 'ms' },
  ]
}

/** What the main thread works from an action until the frame after it. */
async function watchWork(page: Page) {
  // One running total serves all calls; each takes the difference between two readings.
  const workedMs = await watchThread(page)
  return async (act: () => Promise<unknown>) => {
    const before = await workedMs()
    await act()
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
    return (await workedMs()) - before
  }
}
