// Builds the production bundle and walks through releases: with open windows, offline and back again.
import { cpSync, rmSync } from 'node:fs'
import { expect as baseExpect, chromium, type Page } from '@playwright/test'
import { signInAs } from '../bench/signIn.ts'
import { browserPath } from './browserPath.js'
import { startProductionApp } from './productionApp.ts'
import { publishRelease } from './publishRelease.ts'

const folder = 'test-results/build'
rmSync(folder, { recursive: true, force: true })
const { app, site, stop } = await startProductionApp({
  port: Number(process.env.ZORVAN_PORT ?? 5190),
  folder,
})
const build = `${folder}/original`
cpSync(site, build, { recursive: true })

/** A worker fetches all offline files before it takes over: a second's work, or half a minute's on a busy machine. */
const timeout = 180_000
const expect = baseExpect.configure({ timeout })
const browser = await chromium.launch({ executablePath: browserPath() })

async function expectRelease(page: Page, number: number) {
  await expect(page.getByRole('textbox', { name: 'Ask anything' })).toBeVisible()
  await expect(page.locator(`script[src^="/assets/index-${number}"]`)).toBeAttached()
  // What lies over the page comes last.
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
}

const PRECACHED = `caches.keys().then(async (names) => {
  const precache = await caches.open(names.find((name) => name.includes('precache')) ?? 'none')
  return (await precache.keys()).map(({ url }) => url.match(/index-(\\d).*js/)?.[1]).filter(Boolean).join()
})`
const expectPrecached = (page: Page, releases: string) =>
  expect.poll(() => page.evaluate(PRECACHED)).toBe(releases)

/** As a waiting worker does when the last window closes. */
const TAKE_OVER = `navigator.serviceWorker.getRegistration().then(({ waiting }) => {
  waiting?.postMessage({ type: 'SKIP_WAITING' })
  return Boolean(waiting)
})`

/**
 * The worker registers ten seconds after the start, and looks for another release once an hour. Only the time of day
 * moves on by that hour: with its timers, the page would connect and read everything again just when the next worker
 * takes over. See `expectOffered`.
 */
async function comeBackLater(page: Page) {
  await page.clock.fastForward(10_000)
  await page.evaluate('navigator.serviceWorker.ready.then(() => {})')
  await page.clock.setSystemTime((await page.evaluate<number>('Date.now()')) + 3_600_000)
  await page.evaluate("dispatchEvent(new Event('focus'))")
}

const banner = (page: Page) => page.getByRole('status').getByText('A new version is ready')

/**
 * Once every window has compared its release, none asks the old worker for anything while the next one takes over.
 * Chromium would then keep the old worker for half a minute more. With a debugger attached it keeps it for good, or
 * loses the response to a reload.
 */
async function expectOffered(...pages: Page[]) {
  for (const page of pages) await expect(banner(page)).toBeVisible()
}

try {
  publishRelease(1, { build, site })
  const window = await signInAs(browser, app)
  const context = window.context()
  context.setDefaultTimeout(timeout)
  await context.clock.install()
  await context.addInitScript("Object.defineProperty(navigator, 'standalone', { value: true })")
  await window.reload()
  await expectRelease(window, 1)
  await comeBackLater(window)
  await expectPrecached(window, '1')

  console.log('An open window asks for code that the next release has replaced.')
  publishRelease(2, { build, site })
  await window.evaluate("location.hash = 'settings/about'")
  await window.getByRole('button', { name: 'Reload' }).click()
  await expect(window.getByRole('dialog')).toBeVisible()

  console.log('Whoever has the new release already is offered none.')
  await window.goto(`${app}/chat`)
  await expectRelease(window, 2)
  await comeBackLater(window)
  await expectPrecached(window, '2')
  await expect(banner(window)).toBeHidden()

  console.log('An open window offers the next release, and reloads alone.')
  const tab = await context.newPage()
  await tab.goto(`${app}/chat`)
  await expectRelease(tab, 2)
  publishRelease(3, { build, site })
  await comeBackLater(window)
  await expectOffered(window, tab)
  await window.getByRole('button', { name: 'Update', exact: true }).click()
  await expectRelease(window, 3)
  await expectRelease(tab, 2)
  await tab.close()

  console.log('Offline, and without the HTTP cache, a release starts that was found but never opened.')
  publishRelease(4, { build, site })
  await comeBackLater(window)
  await expectOffered(window)
  await expect.poll(() => window.evaluate(TAKE_OVER)).toBe(true)
  await expectPrecached(window, '4')
  await (await context.newCDPSession(window)).send('Network.clearBrowserCache')
  await window.close()
  await context.setOffline(true)
  const next = await context.newPage()
  await next.goto(`${app}/chat`)
  await expectRelease(next, 4)
  await expect(next.getByText('We can’t reach the service')).toBeVisible()
  expect(await next.getByText('This part opens when').count()).toBe(0)

  console.log('A release is taken back.')
  await context.setOffline(false)
  publishRelease(3, { build, site })
  // The worker waits five seconds for the network, and a busy machine may need more. Then it's the next visit.
  await expect(async () => {
    await next.goto(`${app}/chat`)
    await baseExpect(next.locator('script[src^="/assets/index-3"]')).toBeAttached()
  }).toPass({ timeout })
  await expectRelease(next, 3)
  await next.evaluate("location.hash = 'settings/about'")
  await expect(next.getByRole('dialog')).toBeVisible()
  await comeBackLater(next)
  await expectPrecached(next, '3')
} finally {
  await browser.close()
  stop()
}
