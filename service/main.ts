import { startService } from './start'

const port = Number(process.env.ZORVAN_SERVICE_PORT ?? 5101)
const appPort = Number(process.env.ZORVAN_PORT ?? 5100)

const service = await startService({
  port,
  folder: process.env.ZORVAN_DATA ?? '.data',
  appOrigins: [`http://127.0.0.1:${appPort}`, `http://localhost:${appPort}`],
})
console.log(`Local service on http://127.0.0.1:${port}`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => service.close().finally(() => process.exit(0)))
}
