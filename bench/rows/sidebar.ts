import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'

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
  const flings = [
    await page.evaluate(fling, LIST),
    await page.evaluate(fling, LIST),
    await page.evaluate(fling, LIST),
  ]
  return [
    { what: 'opening another cached conversation', measured: switches, budget: 100, unit: 'ms' },
    {
      what: 'rows in the page, 3,000 conversations',
      measured: Math.max(...flings.map(({ rows }) => rows)),
      budget: 120,
      unit: '',
    },
    {
      what: 'longest frame while they are flung',
      // Other work on the machine only ever adds to a frame.
      measured: Math.min(...flings.map(({ longest }) => longest)),
      budget: 33,
      unit: 'ms',
    },
  ]
}

async function measureSwitches(page: Page, app: string, ids: string[]) {
  await page.goto(`${app}/chat/${ids[0]}`)
  const times: number[] = []
  for (let turn = 1; turn <= 10; turn++) {
    await page.locator('[data-message-id]').last().waitFor()
    const row = page.locator(`[data-conversation-id="${ids[turn % 2]}"] a`)
    await row.waitFor()
    const time = await row.evaluate(openAndWait)
    // At first each has to be fetched.
    if (turn > 2) times.push(time)
  }
  return times.sort((a, b) => a - b)[times.length >> 1]!
}

/** Until a message stands there that didn't before, and is painted. */
function openAndWait(link: Element): Promise<number> {
  const ids = () =>
    [...document.querySelectorAll<HTMLElement>('[data-message-id]')].map((row) => row.dataset.messageId)
  const before = new Set(ids())
  const start = performance.now()
  ;(link as HTMLElement).click()
  return new Promise((done) => {
    requestAnimationFrame(function look() {
      if (ids().some((id) => !before.has(id))) requestAnimationFrame(() => done(performance.now() - start))
      else requestAnimationFrame(look)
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

/** From one end towards the other, fast at first. */
function fling(selector: string): Promise<{ rows: number; longest: number }> {
  const list = document.querySelector(selector)!
  const direction = list.scrollTop > list.scrollHeight / 2 ? -1 : 1
  let speed = 400
  let last = performance.now()
  let longest = 0
  let rows = 0
  return new Promise((done) => {
    requestAnimationFrame(function step(now) {
      longest = Math.max(longest, now - last)
      last = now
      rows = Math.max(rows, list.querySelectorAll('[data-index]').length)
      list.scrollTop += direction * speed
      speed *= 0.98
      if (speed > 2) requestAnimationFrame(step)
      else done({ rows, longest })
    })
  })
}
