/*
 * Measures opening, pasting, typing and flinging in conversations of up to 5,000 messages. Pasting
 * and typing are repeated in a bare editable field, whose figures go along as a comparison. Both
 * pages share one browser context and take turns in front, since a page in the background may get
 * no frames. The order matters: the long conversation is loaded completely before its opening is
 * timed, and the slash menu comes before the streamed answer.
 */
import type { Page } from '@playwright/test'
import { fling, openConversation } from '../conversations.ts'
import type { Measure } from '../measure.ts'
import { keyToFrame, longestTask, watchThread } from '../threadTime.ts'

const ROOT = '[data-virtual-scroll-root]'
/**
 * 21 characters, 950 times: 19,950.
 */
const LONG_TEXT = 'Twenty letters here. '.repeat(950)

/** Long conversations: opening them, scrolling, and writing while an answer arrives. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  const fill = (messages: number) => fillWorkspace({ uid: person.uid, conversations: 1, messages })
  const [short, long, endless] = [await fill(10), await fill(600), await fill(5000)]

  const page = await signIn(person)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto(`${app}/chat/${long}`)
  await loadAll(page)
  const opening = await measureOpening(page, short, long)

  const bare = await page.context().newPage()
  // Any small reply of the app will do: it gives the bare page the app's origin, and its content
  // is replaced next.
  await bare.goto(`${app}/robots.txt`)
  // The class is the composer's, so the same helpers find this field.
  await bare.setContent('<div class="composer-text" contenteditable>')
  const [paste, barePaste] = [await measurePaste(page), await measurePaste(bare)]

  await page.bringToFront()
  const menuKey = await measureSlashMenu(page)
  // Replaces the slash that the menu measurement left in the composer.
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
  const flung = await longestTask(page, () => fling(page, ROOT, 400))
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
    { what: 'key press, 600 messages, slash menu open', measured: menuKey, budget: 16.7, unit: 'ms' },
    { what: 'longest task while 5,000 messages are flung', measured: flung, budget: 33, unit: 'ms' },
  ]
}

/**
 * Counts up to the end of the action and waits for no frame, so an action whose painting matters
 * has to wait for it itself.
 */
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
    await openConversation(page, other)
    // What the other conversation still has to do mustn't count for the wanted one.
    await page.waitForTimeout(500)
    times.push(await timed(() => openConversation(page, wanted)))
  }
  // Disturbances can only add work, so the smallest time is the nearest to the page's own.
  return Math.min(...times)
}

/** Narrows and widens the list in turn. */
async function measureSlashMenu(page: Page) {
  await page.locator('.composer-text').fill('/')
  await page.getByRole('listbox').waitFor()
  return keyToFrame(page, 40, ['s', 'Backspace'])
}

async function measurePaste(page: Page) {
  // Writing to the clipboard needs a focused document.
  await page.bringToFront()
  await page.locator('.composer-text').click()
  await page.evaluate((text) => navigator.clipboard.writeText(text), LONG_TEXT)
  const timed = await timer(page)
  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    times.push(await timed(() => page.keyboard.press('ControlOrMeta+v').then(() => painted(page))))
    // Emptied outside the timed part, so that every paste meets an empty field.
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.press('Delete')
    await page.waitForTimeout(300)
  }
  return Math.min(...times)
}

/**
 * The timeout set in the frame's callback runs after that frame's layout and painting.
 */
const painted = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))

/** Scrolls up until the first message is there: older pages come when one nears the top. */
async function loadAll(page: Page) {
  await page.locator('[data-message-id]').first().waitFor()
  await page.evaluate(async (selector) => {
    // The full stop in the pattern keeps "Message 10" and "Message 1000" from passing for the
    // first one.
    const isFirstThere = () =>
      [...document.querySelectorAll('[data-message-id]')].some((row) => /Message 1\./.test(row.textContent!))
    while (!isFirstThere()) {
      document.querySelector(selector)!.scrollTop = 0
      await new Promise((done) => setTimeout(done, 30))
    }
  }, ROOT)
}
