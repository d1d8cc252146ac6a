import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import { failInterruptedAnswers } from './answers/runAnswer'
import { identifyToken } from './auth/identify'
import { moveAddresses } from './files'
import { createHttp } from './http'
import { openRealtime } from './realtime'
import type { Services } from './route'
import { openStore } from './store'

export interface ServiceOptions {
  port: number
  folder: string
  appOrigins: string[]
  /** Tests may replace the sign-in. */
  identify?: Services['identify']
  pace?: number
}

export async function startService({
  port,
  folder,
  appOrigins,
  identify = identifyToken,
  pace = 1,
}: ServiceOptions) {
  const store = openStore(folder)
  failInterruptedAnswers(store)

  // The channel needs the server, and the server's routes need the channel.
  const services = { store, identify, answers: new Map(), pace } as unknown as Services
  const app = await createHttp(services, appOrigins)
  const http = await new Promise<Server>((resolve) => {
    const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () =>
      resolve(server as Server),
    ) as Server
  })
  services.origin = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
  moveAddresses(store, services.origin)
  services.realtime = openRealtime(http, appOrigins, services)

  return {
    ...services,
    async close() {
      await Promise.all([...services.answers.values()].map((answer) => answer.stop()))
      await services.realtime.close()
      store.close()
    },
  }
}
