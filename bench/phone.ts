import type { Browser, BrowserContext, BrowserContextOptions, Locator, Page } from '@playwright/test'

/** A phone of 100 euros on a mobile line. */
const SLOWDOWN = 6
const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 }

export async function createPhone(browser: Browser, storageState?: BrowserContextOptions['storageState']) {
  const context = await browser.newContext({
    viewport: { width: 360, height: 740 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    storageState,
  })
  // Functions sent to the page were compiled with this call in them.
  await context.addInitScript('globalThis.__name = (value) => value')
  return context
}

export async function openOnPhone(phone: BrowserContext): Promise<Page> {
  const page = await phone.newPage()
  const devTools = await phone.newCDPSession(page)
  await devTools.send('Network.enable')
  await devTools.send('Network.emulateNetworkConditions', LINE)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return page
}

/** Resolves once the main thread has been free for half a second. */
export const settle = (page: Page) =>
  page.evaluate(async () => {
    for (let calm = 0; calm < 10; ) {
      const before = performance.now()
      await new Promise((done) => setTimeout(done, 50))
      calm = performance.now() - before < 80 ? calm + 1 : 0
    }
  })

/** From a tap to the frame that follows it, as the browser reports it: the longest of its events counts. */
export async function timeTap(page: Page, wanted: Locator): Promise<number> {
  await settle(page)
  // Playwright's own tap looks at the element in between, which delays the frame.
  const { x, y, width, height } = (await wanted.boundingBox())!
  await page.evaluate(() => {
    const tapTimes: number[] = []
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries())
        if ((entry as PerformanceEntry & { interactionId: number }).interactionId)
          tapTimes.push(entry.duration)
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    Object.assign(globalThis, { tapTimes })
  })
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await settle(page)
  // Shorter ones aren't reported.
  return page.evaluate(() => Math.max(16, ...(globalThis as unknown as { tapTimes: number[] }).tapTimes))
}

/** The same work in every run, on an empty page: how fast this machine plays the phone. */
export async function timeFixedWork(phone: BrowserContext, app: string): Promise<number> {
  const page = await openOnPhone(phone)
  await page.goto(`${app}/robots.txt`)
  const times: number[] = []
  for (let turn = 0; turn < 20; turn++) {
    await page.waitForTimeout(200)
    times.push(
      await page.evaluate(() => {
        const startedAt = performance.now()
        const list = document.createElement('ul')
        for (let index = 0; index < 1000; index++) {
          const row = list.appendChild(document.createElement('li'))
          row.textContent = `Row ${index} of a list that is laid out`
        }
        document.body.replaceChildren(list)
        list.getBoundingClientRect()
        return performance.now() - startedAt
      }),
    )
  }
  await page.close()
  return Math.min(...times)
}
