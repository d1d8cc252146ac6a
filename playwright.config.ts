import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { browserPath } from './scripts/browserPath.js'
import { withoutCoachMarks } from './tests/withoutCoachMarks'

const port = Number(process.env.ZORVAN_PORT ?? 5100) + 5
const servicePort = port + 1
/** The bundle as people get it, with the doubles of the shells. */
const built = `test-results/app-${port}`
const environment = {
  ZORVAN_PORT: String(port),
  ZORVAN_SERVICE_PORT: String(servicePort),
  ZORVAN_DATA: 'test-results/data',
  ZORVAN_TESTING: 'on',
}

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/browser',
  fullyParallel: true,
  // A browser keeps about two processors busy.
  workers: Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2))),
  timeout: 45_000,
  expect: { timeout: 10_000 },
  // A busy build server can hold up anything once. The report names the tests that passed only then.
  retries: process.env.CI ? 1 : 0,
  forbidOnly: true,
  reporter: [['list'], ['json', { outputFile: 'test-results/browser.json' }]],
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    // Contexts that a test opens itself inherit this too.
    storageState: withoutCoachMarks(`http://127.0.0.1:${port}`),
    launchOptions: { executablePath: browserPath() },
    trace: { mode: 'retain-on-failure', screenshots: false },
    // Animations take most of a small machine. A test about motion asks for it with `test.use(WITH_MOTION)`.
    contextOptions: { reducedMotion: 'reduce' },
  },
  webServer: [
    {
      command: 'tsx service/main.ts',
      url: `http://127.0.0.1:${servicePort}/health`,
      env: environment,
      timeout: 60_000,
    },
    {
      command: `node scripts/buildForTests.mjs ${built} && vite preview --bypass-lock --outDir ${built}`,
      url: `http://127.0.0.1:${port}`,
      env: environment,
      timeout: 120_000,
    },
  ],
})
