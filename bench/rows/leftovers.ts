/*
 * Opens and closes three kinds of layer again and again on one page and compares the DOM nodes and
 * listeners before and after. A few rounds go ahead of the first count, and the growth over the
 * later ones is divided by their number.
 */
import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'

const OPENINGS = 10

/** What stays in memory of each menu, dialog and search that was opened and closed. */
export const measure: Measure = async ({ signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const page = await signIn(person)
  const openings = {
    menu: () => page.getByRole('button', { name: 'Conversation options' }).click(),
    dialog: () => page.keyboard.press('Control+Comma'),
    search: () => page.keyboard.press('Control+k'),
  }
  const rows = []
  for (const [name, open] of Object.entries(openings)) {
    const measured = await leftOfEach(page, open)
    rows.push({ what: `DOM nodes and listeners left of each closed ${name}`, measured, budget: 1, unit: '' })
  }
  return rows
}

async function leftOfEach(page: Page, open: () => Promise<void>) {
  const layer = page.locator('[data-dismissable-layer]')
  async function openAndClose(times: number) {
    for (let time = 0; time < times; time++) {
      await open()
      await layer.first().waitFor()
      await page.keyboard.press('Escape')
      // The next round must not take a layer that is still closing for the one it has just opened.
      await layer.first().waitFor({ state: 'detached' })
    }
  }
  // What loads or is built once doesn't count.
  await openAndClose(3)
  const before = await countObjects(page)
  await openAndClose(OPENINGS)
  // Growth of 10 over ten openings gives 1, while a single leftover of 5 gives 0.5.
  return ((await countObjects(page)) - before) / OPENINGS
}

async function countObjects(page: Page) {
  const devTools = await page.context().newCDPSession(page)
  // Animations and delayed clean-ups hold elements for a moment.
  await page.waitForTimeout(1000)
  // Nodes that nothing refers to any more would otherwise count until the browser happens to
  // collect them.
  await devTools.send('HeapProfiler.collectGarbage')
  const { nodes, jsEventListeners } = await devTools.send('Memory.getDOMCounters')
  return nodes + jsEventListeners
}
