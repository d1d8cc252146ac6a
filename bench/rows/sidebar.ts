/*
 * Measures moving between two long conversations and then flinging a sidebar list of some 3,000
 * entries. The switches come first, on the list as it was loaded; afterwards the list is scrolled
 * until it stops growing, and only then flung. The fling yields both the number of rows and,
 * through the watcher around it, the longest task.
 */
import type { Page } from '@playwright/test'
import { fling, openConversation } from '../conversations.ts'
import type { Measure } from '../measure.ts'
import { longestTask, middleOf, watchThread } from '../threadTime.ts'

const LIST = 'section:has(> div [data-index])'

/** A list of 3,000 conversations, and the way from one conversation to another. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  const { uid } = person
  await fillWorkspace({ uid, conversations: 3000, messages: 0 })
  const first = await fillWorkspace({ uid, conversations: 1, messages: 40 })
  const second = await fillWorkspace({ uid, conversations: 1, messages: 40 })

  const page = await signIn(person)
  const switches = await measureSwitches(page, app, [first, second])
  // The function is sent to the page as text, so it can't use this module's constants and gets the
  // selector passed in.
  await page.evaluate(loadAll, LIST)
  let rows = 0
  const longest = await longestTask(page, async () => {
    // The list stands at its bottom by now, hence the negative value.
    rows = await fling(page, LIST, -400)
  })
  return [
    { what: 'opening another cached conversation', measured: switches, budget: 100, unit: 'ms' },
    { what: 'rows in the page, 3,000 conversations', measured: rows, budget: 120, unit: '' },
    { what: 'longest task while they are flung', measured: longest, budget: 33, unit: 'ms' },
  ]
}

async function measureSwitches(page: Page, app: string, ids: string[]) {
  const workedMs = await watchThread(page)
  await page.goto(`${app}/chat/${ids[0]}`)
  const times: number[] = []
  for (let turn = 1; turn <= 10; turn++) {
    await page.locator('[data-message-id]').last().waitFor()
    // Turn 1 goes to the second conversation, turn 2 back to the first. Of the ten turns, the last
    // eight are counted.
    const next = ids[turn % 2]!
    await page.locator(`[data-conversation-id="${next}"]`).waitFor()
    const before = await workedMs()
    await openConversation(page, next)
    // At first each has to be fetched.
    if (turn > 2) times.push((await workedMs()) - before)
  }
  return middleOf(times)
}

async function loadAll(selector: string) {
  const list = document.querySelector(selector)!
  let height = 0
  let quiet = 0
  while (quiet < 40) {
    list.scrollTop = list.scrollHeight
    await new Promise((done) => setTimeout(done, 50))
    // Compared before the height is updated, or growth would never be noticed. Forty rounds of 50
    // ms without growth, about two seconds, end the loop.
    quiet = list.scrollHeight > height ? 0 : quiet + 1
    height = list.scrollHeight
  }
}
