import { existsSync } from 'node:fs'
import { defineConfig } from '@playwright/test'

const port = Number(process.env.ZORVAN_PORT ?? 5100) + 5
const servicePort = port + 1
const environment = {
  ZORVAN_PORT: String(port),
  ZORVAN_SERVICE_PORT: String(servicePort),
  ZORVAN_DATA: 'test-results/data',
  ZORVAN_TESTING: 'on',
}
const chromium = [
  process.env.CHROMIUM_PATH,
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
]

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/browser',
  workers: process.env.CI ? 4 : 2,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  reporter: [['list'], ['json', { outputFile: 'test-results/browser.json' }]],
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    launchOptions: { executablePath: chromium.find((path) => path && existsSync(path)) },
    trace: 'retain-on-failure',
  },
  webServer: [
    {
      command: 'tsx service/main.ts',
      url: `http://127.0.0.1:${servicePort}/health`,
      env: environment,
      timeout: 60_000,
    },
    { command: 'vite --bypass-lock', url: `http://127.0.0.1:${port}`, env: environment, timeout: 60_000 },
  ],
})
