import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { keyToFrame, longestTask, watchThread } from '../threadTime.ts'

const ROOT = '[data-virtual-scroll-root]'
const LONG_TEXT = 'Twenty letters here. '.repeat(950)

/** Long conversations: opening them, scrolling, and writing while an answer arrives. */
export const measure: Measure = async ({ app, service, signIn }) => {
  const post = async (path: string, data: object) =>
    (await fetch(`${service}/testing/${path}`, { method: 'POST', body: JSON.stringify(data) })).json()
  const person = await post('people', { name: 'Bench' })
  const fill = async (messages: number): Promise<string> =>
    (await post('fill', { uid: person.uid, conversations: 1, messages })).conversationId
  const [short, long, endless] = [await fill(10), await fill(600), await fill(5000)]

  const page = await signIn(person)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto(`${app}/chat/${long}`)
  await loadAll(page)
  const opening = await measureOpening(page, short, long)

  const bare = await page.context().newPage()
  await bare.goto(`${app}/robots.txt`)
  await bare.setContent('<div class="composer-text" contenteditable>')
  const [paste, barePaste] = [await measurePaste(page), await measurePaste(bare)]

  await page.bringToFront()
  await page.locator('.composer-text').fill('demo:long')
  await page.keyboard.press('Enter')
  await page.locator('.answer-block').first().waitFor()
  await page.locator('.composer-text').click()
  const key = await keyToFrame(page, 40)
  await bare.bringToFront()
  await bare.locator('.composer-text').click()
  const bareKey = await keyToFrame(bare, 40)

  await page.bringToFront()
  await page.goto(`${app}/chat/${endless}`)
  await loadAll(page)
  const flung = await longestTask(page, () => page.evaluate(fling, ROOT))
  return [
    { what: 'opening a cached conversation of 600 messages', measured: opening, budget: 150, unit: 'ms' },
    { what: 'pasting 20,000 characters', measured: paste, bare: barePaste, budget: 100, unit: 'ms' },
    {
      what: 'key press, 600 messages, answer streaming',
      measured: key,
      bare: bareKey,
      budget: 16.7,
      unit: 'ms',
    },
    { what: 'longest task while 5,000 messages are flung', measured: flung, budget: 33, unit: 'ms' },
  ]
}

async function timer(page: Page) {
  const workedMs = await watchThread(page)
  return async (act: () => Promise<unknown>) => {
    const before = await workedMs()
    await act()
    return (await workedMs()) - before
  }
}

async function measureOpening(page: Page, other: string, wanted: string) {
  const timed = await timer(page)
  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    await open(page, other)
    await page.waitForTimeout(500)
    times.push(await timed(() => open(page, wanted)))
  }
  return Math.min(...times)
}

async function measurePaste(page: Page) {
  await page.bringToFront()
  await page.locator('.composer-text').click()
  await page.evaluate((text) => navigator.clipboard.writeText(text), LONG_TEXT)
  const timed = await timer(page)
  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    times.push(await timed(() => page.keyboard.press('ControlOrMeta+v').then(() => painted(page))))
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.press('Delete')
    await page.waitForTimeout(300)
  }
  return Math.min(...times)
}

const painted = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))

/** Until messages stand there that didn't before, and are painted. */
async function open(page: Page, id: string) {
  await page.locator(`[data-conversation-id="${id}"] a`).evaluate((link) => {
    const before = new Set(document.querySelectorAll('[data-message-id]'))
    ;(link as HTMLElement).click()
    return new Promise<void>((done) => {
      requestAnimationFrame(function look() {
        const isThere = [...document.querySelectorAll('[data-message-id]')].some((row) => !before.has(row))
        if (isThere) requestAnimationFrame(() => setTimeout(done))
        else requestAnimationFrame(look)
      })
    })
  })
}

/** Scrolls up until the first message is there: older pages come when one nears the top. */
async function loadAll(page: Page) {
  await page.locator('[data-message-id]').first().waitFor()
  await page.evaluate(async (selector) => {
    const isFirstThere = () =>
      [...document.querySelectorAll('[data-message-id]')].some((row) => /Message 1\./.test(row.textContent!))
    while (!isFirstThere()) {
      document.querySelector(selector)!.scrollTop = 0
      await new Promise((done) => setTimeout(done, 30))
    }
  }, ROOT)
}

/** From the start downwards, fast at first. */
function fling(selector: string): Promise<void> {
  const list = document.querySelector(selector)!
  let speed = 400
  return new Promise((done) => {
    requestAnimationFrame(function step() {
      list.scrollTop += speed
      speed *= 0.98
      if (speed > 2) requestAnimationFrame(step)
      else done()
    })
  })
}
