import { defineConfig } from '@playwright/test'
import { browserPath } from './scripts/browserPath.js'

const port = Number(process.env.ZORVAN_PORT ?? 5100) + 5
const servicePort = port + 1
/** The bundle as people get it, with the doubles of the shells. */
const built = 'test-results/app'
const environment = {
  ZORVAN_PORT: String(port),
  ZORVAN_SERVICE_PORT: String(servicePort),
  ZORVAN_DATA: 'test-results/data',
  ZORVAN_TESTING: 'on',
}
export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/browser',
  workers: process.env.CI ? 4 : 2,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  // Some tests watch single frames, and a busy machine can drop one: the list then says "flaky".
  retries: 1,
  reporter: [['list'], ['json', { outputFile: 'test-results/browser.json' }]],
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    launchOptions: { executablePath: browserPath() },
    trace: 'on-first-retry',
  },
  webServer: [
    {
      command: 'tsx service/main.ts',
      url: `http://127.0.0.1:${servicePort}/health`,
      env: environment,
      timeout: 60_000,
    },
    {
      command: `vite build --outDir ${built} --logLevel warn && vite preview --bypass-lock --outDir ${built}`,
      url: `http://127.0.0.1:${port}`,
      env: environment,
      timeout: 120_000,
    },
  ],
})
