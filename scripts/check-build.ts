// Builds the production bundle and looks whether it starts in a browser.
import { rmSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { browserPath } from './browserPath.js'
import { startProductionApp } from './productionApp.ts'

const folder = 'test-results/build-data'
rmSync(folder, { recursive: true, force: true })
const { app, stop } = await startProductionApp({ port: 5190, folder })
const browser = await chromium.launch({ executablePath: browserPath() })
try {
  const page = await browser.newPage()
  await page.goto(`${app}/auth/sign-in`)
  await page.locator('input[type="email"]').waitFor()

  // The first visit went past the service worker; a static page must not become the start page.
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  await page.waitForLoadState('networkidle')
  await page.goto(`${app}/brand/mark.svg`)
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Network.clearBrowserCache')
  await page.context().setOffline(true)
  await page.goto(`${app}/auth/sign-in`)
  await page.locator('input[type="email"]').waitFor()
  console.log('The production bundle starts, also offline.')
} finally {
  await browser.close()
  stop()
}
