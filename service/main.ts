import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { seedSamples } from './seeds/seedSamples'
import { startService } from './start'

const port = Number(process.env.ZORVAN_SERVICE_PORT ?? 5101)
const appPort = Number(process.env.ZORVAN_PORT ?? 5100)
const folder = process.env.ZORVAN_DATA ?? '.data'

const service = await startService({
  port,
  folder,
  appOrigins: [`http://127.0.0.1:${appPort}`, `http://localhost:${appPort}`],
})

// Drawn once, and kept beside the data so that the next start can show them again.
const passwords = join(folder, 'sample-people.txt')
if (!existsSync(passwords)) {
  const people = await seedSamples(service, service.createAccount, process.env.ZORVAN_SAMPLE_PASSWORD)
  writeFileSync(passwords, people.map(({ email, password }) => `${email}  ${password}\n`).join(''), {
    mode: 0o600,
  })
}
console.log(`Local service on ${service.origin}, its mail on ${service.origin}/outbox
Sample people:
${readFileSync(passwords, 'utf8')}`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => service.close().finally(() => process.exit(0)))
}
