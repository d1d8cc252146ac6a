import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'

const QUIET_MS = 300
const LONGEST_MS = 60_000

/** The first start on a new device, with nothing cached and the browser in another language than the account. */
export const measure: Measure = async ({ browser, app, signIn, createPerson, fillWorkspace }) => {
  const person = await createPerson()
  const conversationId = await fillWorkspace({ uid: person.uid, conversations: 30, messages: 20 })
  const elsewhere = await signIn(person)
  await elsewhere.locator(`[data-conversation-id="${conversationId}"]`).waitFor()
  const { cookies, origins } = await elsewhere.context().storageState()
  const context = await browser.newContext({
    locale: 'fa-IR',
    storageState: { cookies: cookies.filter(({ name }) => !/locale|i18n/.test(name)), origins },
  })
  const page = await context.newPage()
  await page.addInitScript(sumLayoutShifts)

  const [content, message] = await countSteps(page, `${app}/chat/${conversationId}`, [
    '#zorvan > :not(.arriving)',
    '[data-message-id]',
  ])
  const shift = await page.evaluate(() => (globalThis as unknown as { layoutShift: number }).layoutShift)
  return [
    { what: 'answers in a row before the first content', measured: content!, budget: 4, unit: '' },
    { what: 'answers in a row before the first message', measured: message!, budget: 6, unit: '' },
    { what: 'layout shift of a first start, in hundredths', measured: shift * 100, budget: 10, unit: '' },
  ]
}

/**
 * Counts sequential rounds of requests: holds back responses until no more requests come, then releases
 * them together.
 */
async function countSteps(page: Page, address: string, wanted: string[]) {
  const devTools = await page.context().newCDPSession(page)
  const release = (requestId: string) => devTools.send('Fetch.continueRequest', { requestId }).catch(() => {})
  const held: string[] = []
  const asked = new Set<string>()
  devTools.on('Fetch.requestPaused', ({ requestId, resourceType, request: { url } }) => {
    // Late modules are fetched first, and then imported from the browser's cache.
    const isCached = url.includes('/assets/') && asked.has(url)
    asked.add(url)
    if (resourceType === 'Document' || isCached) void release(requestId)
    else held.push(requestId)
  })
  let unanswered = 0
  page.on('request', () => unanswered++)
  page.on('requestfinished', () => unanswered--)
  page.on('requestfailed', () => unanswered--)
  await devTools.send('Fetch.enable')
  await page.goto(address, { waitUntil: 'commit' })

  const steps: number[] = []
  const deadline = Date.now() + LONGEST_MS
  // The page itself was the first.
  let step = 1
  while (Date.now() < deadline) {
    let before: number
    do {
      before = held.length
      await page.waitForTimeout(QUIET_MS)
      // Answers when the main thread is free.
      await devTools.send('Runtime.evaluate', { expression: '0' })
    } while (held.length > before || unanswered > held.length)
    while (steps.length < wanted.length && (await page.locator(wanted[steps.length]!).count()))
      steps.push(step)
    if (steps.length === wanted.length) return steps
    if (held.length) step++
    held.splice(0).forEach(release)
  }
  throw new Error(`${address} never showed ${wanted[steps.length]}`)
}

function sumLayoutShifts() {
  const page = globalThis as unknown as { layoutShift: number }
  page.layoutShift = 0
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries()) page.layoutShift += (entry as unknown as { value: number }).value
  }).observe({ type: 'layout-shift', buffered: true })
}
