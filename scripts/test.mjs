// Types, lint, unit tests and browser tests, then one line of counts.
import { spawnSync } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'

const results = 'test-results'
rmSync(results, { recursive: true, force: true })

let failed = 0
let passed = 0
let skipped = 0

function step(name, command, args) {
  console.log(`\n${name}`)
  const { status } = spawnSync('npx', [command, ...args], { stdio: 'inherit' })
  if (status !== 0) failed += 1
  return status === 0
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

step('Types', 'vue-tsc', ['--noEmit'])
step('Lint', 'biome', ['check', '--error-on-warnings', '.'])
step('Rooms', 'node', ['scripts/check-rooms.mjs'])
step('Unused code', 'knip', [])
step('Unit tests', 'vitest', [
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${results}/unit.json`,
])
count(`${results}/unit.json`, (report) => ({
  passed: report.numPassedTests,
  skipped: report.numPendingTests,
}))
step('Browser tests', 'playwright', ['test'])
count(`${results}/browser.json`, ({ stats }) => ({
  passed: stats.expected,
  skipped: stats.skipped,
}))

console.log(`\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exit(failed ? 1 : 0)
