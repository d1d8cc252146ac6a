import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { longestTask, watchThread } from '../threadTime.ts'

const LIST = 'section:has(> div > [data-index])'

/** A list of 3,000 conversations, and the way from one conversation to another. */
export const measure: Measure = async ({ app, service, signIn }) => {
  const post = async (path: string, data: object) =>
    (await fetch(`${service}/testing/${path}`, { method: 'POST', body: JSON.stringify(data) })).json()
  const person = await post('people', { name: 'Bench' })
  await post('fill', { uid: person.uid, conversations: 3000, messages: 0 })
  const first = await post('fill', { uid: person.uid, conversations: 1, messages: 40 })
  const second = await post('fill', { uid: person.uid, conversations: 1, messages: 40 })

  const page = await signIn(person)
  const switches = await measureSwitches(page, app, [first.conversationId, second.conversationId])
  await page.evaluate(loadAll, LIST)
  let rows = 0
  const longest = await longestTask(page, async () => {
    rows = await page.evaluate(fling, LIST)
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
    const row = page.locator(`[data-conversation-id="${ids[turn % 2]}"] a`)
    await row.waitFor()
    const before = await workedMs()
    await row.evaluate(openAndWait)
    // At first each has to be fetched.
    if (turn > 2) times.push((await workedMs()) - before)
  }
  return times.sort((a, b) => a - b)[times.length >> 1]!
}

/** Until a message stands there that didn't before, and is painted. */
function openAndWait(link: Element): Promise<void> {
  const ids = () =>
    [...document.querySelectorAll<HTMLElement>('[data-message-id]')].map((row) => row.dataset.messageId)
  const before = new Set(ids())
  ;(link as HTMLElement).click()
  return new Promise((done) => {
    requestAnimationFrame(function look() {
      const isThere = ids().some((id) => !before.has(id))
      requestAnimationFrame(isThere ? () => done() : look)
    })
  })
}

async function loadAll(selector: string) {
  const list = document.querySelector(selector)!
  let height = 0
  let quiet = 0
  while (quiet < 40) {
    list.scrollTop = list.scrollHeight
    await new Promise((done) => setTimeout(done, 50))
    quiet = list.scrollHeight > height ? 0 : quiet + 1
    height = list.scrollHeight
  }
}

/** From the end upwards, fast at first. Answers how many rows stood in the page at most. */
function fling(selector: string): Promise<number> {
  const list = document.querySelector(selector)!
  let speed = 400
  let rows = 0
  return new Promise((done) => {
    requestAnimationFrame(function step() {
      rows = Math.max(rows, list.querySelectorAll('[data-index]').length)
      list.scrollTop -= speed
      speed *= 0.98
      if (speed > 2) requestAnimationFrame(step)
      else done(rows)
    })
  })
}
