// Types, lint, unit tests and browser tests, then one line of counts.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync, rmSync } from 'node:fs'

const results = 'test-results'
rmSync(results, { recursive: true, force: true })

let failed = 0
let passed = 0
let skipped = 0

let running
let isInterrupted = false
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
  process.on(signal, () => {
    isInterrupted = true
    // Playwright stops its servers for SIGINT alone, which Ctrl-C sends to it too.
    if (signal !== 'SIGINT') running.kill('SIGINT')
  })

async function step(name, command, args) {
  console.log(`\n${name}`)
  running = spawn(command, args, { stdio: 'inherit' })
  const [status] = await once(running, 'exit')
  if (isInterrupted) process.exit(1)
  if (status !== 0) failed += 1
}

function count(file, read) {
  try {
    const counts = read(JSON.parse(readFileSync(file, 'utf8')))
    passed += counts.passed
    skipped += counts.skipped
  } catch {
    failed += 1
  }
}

await step('Types', 'vue-tsc', ['--noEmit'])
await step('Lint', 'biome', ['check', '--error-on-warnings', '.'])
await step('Rooms', 'node', ['scripts/check-rooms.mjs'])
await step('Unused code', 'knip', [])
await step('Unit tests', 'vitest', [
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${results}/unit.json`,
])
count(`${results}/unit.json`, (report) => ({
  passed: report.numPassedTests,
  skipped: report.numPendingTests,
}))
await step('Browser tests', 'playwright', ['test'])
count(`${results}/browser.json`, ({ stats }) => ({
  passed: stats.expected + stats.flaky,
  skipped: stats.skipped,
}))

console.log(`\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exit(failed ? 1 : 0)
