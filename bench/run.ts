import { readdirSync, rmSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { browserPath } from '../scripts/browserPath.js'
import { startProductionApp } from '../scripts/productionApp.ts'
import { apiClient } from '../tests/apiClient.ts'
import type { Bench, Measure, Measurement } from './measure.ts'
import { signInAs } from './signIn.ts'

const folder = 'test-results/bench-data'
rmSync(folder, { recursive: true, force: true })
const { app, service, stop } = await startProductionApp({
  port: Number(process.env.ZORVAN_PORT ?? 5195),
  folder,
})
const browser = await chromium.launch({ executablePath: browserPath() })
const post = async (path: string, data: object) =>
  (await fetch(`${service}/testing/${path}`, { method: 'POST', body: JSON.stringify(data) })).json()
const bench: Bench = {
  browser,
  app,
  signIn: (person) => signInAs(browser, app, person),
  createPerson: () => post('people', { name: 'Bench' }),
  fillWorkspace: async (size) => (await post('fill', size)).conversationId,
  fillUsage: (size) => post('fill-usage', size),
  fillBrains: (uid, archived) => post('fill-brains', { uid, archived }),
  apiOf: (page) => apiClient(page, service),
  dictate: (answer) => post('dictate', { ...answer, chunksPerSecond: 60 }),
}

const wanted = process.argv[2]
const files = readdirSync(new URL('./rows/', import.meta.url)).filter(
  (file) => !wanted || file.toLowerCase().includes(wanted.toLowerCase()),
)
const rows: Measurement[] = []
const failures: string[] = []
for (const file of files) {
  const { measure }: { measure: Measure } = await import(`./rows/${file}`)
  try {
    rows.push(...(await measure(bench)))
  } catch (error) {
    failures.push(`${file}: ${error instanceof Error ? error.message : error}`)
  }
  // What still moves in one row's windows must not weigh on the next row.
  for (const context of browser.contexts()) await context.close()
}
await browser.close()
stop()

const line = (what: string, ...cells: string[]) =>
  console.log([what.padEnd(52), ...cells.map((cell) => cell.padStart(11))].join(' '))
console.log()
line('what', 'measured', 'bare page', 'budget', 'ratio')
for (const { what, measured, bare, budget, unit } of rows) {
  const bareCell = bare === undefined ? '' : `${bare.toFixed(1)} ${unit}`
  line(what, `${measured.toFixed(1)} ${unit}`, bareCell, `${budget} ${unit}`, (measured / budget).toFixed(2))
}
console.log('Times are what the main thread worked, the best or the middle of several runs.')
for (const failure of failures) console.error(`not measured: ${failure}`)
process.exit(failures.length ? 1 : 0)
