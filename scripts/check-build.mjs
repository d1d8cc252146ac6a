// Builds the production bundle and looks whether it starts in a browser.
import { execFileSync, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'

const port = 5190
const env = { ...process.env, ZORVAN_PORT: String(port), ZORVAN_DOUBLES: 'off' }
execFileSync('npx', ['vite', 'build'], { stdio: 'inherit', env })
const preview = spawn('node', ['node_modules/vite/bin/vite.js', 'preview'], { env, stdio: 'ignore' })
try {
  const executablePath = [
    process.env.CHROMIUM_PATH,
    '/usr/bin/chromium',
    '/usr/bin/chromium-browser',
    '/usr/bin/google-chrome',
  ].find((path) => path && existsSync(path))
  const browser = await chromium.launch({ executablePath })
  const page = await browser.newPage()
  for (let attempt = 0; ; attempt++) {
    try {
      await page.goto(`http://127.0.0.1:${port}/auth/sign-in`)
      break
    } catch (error) {
      if (attempt > 50) throw error
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
  }
  await page.locator('#zorvan > *').first().waitFor({ state: 'attached' })
  await browser.close()
  console.log('The production bundle starts.')
} finally {
  preview.kill()
}
