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
  console.log('The production bundle starts.')
} finally {
  await browser.close()
  stop()
}
