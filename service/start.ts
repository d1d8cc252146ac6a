import type { Server } from 'node:http'
import { serve } from '@hono/node-server'
import { identifyToken } from './auth/identify'
import { createHttp } from './http'
import { openRealtime, type Realtime } from './realtime'
import type { Services } from './route'
import { openStore } from './store'

export interface ServiceOptions {
  port: number
  folder: string
  appOrigins: string[]
  /** Tests may replace the sign-in. */
  identify?: Services['identify']
}

export async function startService({ port, folder, appOrigins, identify = identifyToken }: ServiceOptions) {
  const services = { store: openStore(folder), realtime: undefined as unknown as Realtime, identify }
  const app = await createHttp(services, appOrigins)
  const http = await new Promise<Server>((resolve) => {
    const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () =>
      resolve(server as Server),
    ) as Server
  })
  services.realtime = openRealtime(http, appOrigins, identify)
  return {
    ...services,
    async close() {
      await services.realtime.close()
      services.store.database.close()
    },
  }
}
