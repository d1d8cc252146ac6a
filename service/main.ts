import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { seedSamples } from './seeds/seedSamples'
import { startService } from './start'
import { TEST_PASSWORD } from './testing/testPassword'

const port = Number(process.env.ZORVAN_SERVICE_PORT ?? 5101)
const appPort = Number(process.env.ZORVAN_PORT ?? 5100)
const testing = process.env.ZORVAN_TESTING === 'on'
const folder = process.env.ZORVAN_DATA ?? (testing ? `.data/testing-${port}` : '.data')
// Drawn once: later starts print them again, and other tables begin with the same.
const passwords = join(folder, 'sample-people.txt')

if (testing) rmSync(folder, { recursive: true, force: true })

const service = await startService({
  port,
  folder,
  testing,
  appOrigins: [`http://127.0.0.1:${appPort}`, `http://localhost:${appPort}`],
  async prepare(services, createAccount) {
    if (services.store.one('SELECT uid FROM "user"')) return
    const known = existsSync(passwords) ? readFileSync(passwords, 'utf8') : ''
    if (known) console.log(`New tables: begins with the samples. Data of other versions stays in ${folder}/`)
    const chosen = process.env.ZORVAN_SAMPLE_PASSWORD ?? (testing ? TEST_PASSWORD : undefined)
    const people = await seedSamples(
      services,
      createAccount,
      (email) => chosen ?? known.split(`${email}  `)[1]?.split('\n')[0],
    )
    const lines = people.map(({ email, password }) => `${email}  ${password}\n`)
    writeFileSync(passwords, lines.join(''), { mode: 0o600 })
  },
})

console.log(`Local service on ${service.origin}, its mail on ${service.origin}/outbox`)

// Whoever read the output may be gone. Reporting that would fail in the same way.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

// Errors in delayed tasks must not stop the service.
for (const fault of ['uncaughtException', 'unhandledRejection']) {
  process.on(fault, (error) => console.error('Failed outside of a call:', error))
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.once(signal, () => {
    console.log(`Local service ends on ${signal}`)
    service.close().finally(() => process.exit(0))
  })
}
