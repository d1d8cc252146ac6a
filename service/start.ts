import type { Server } from 'node:http'
import { serve } from '@hono/node-server'
import { openAuth } from './auth/openAuth'
import { createHttp } from './http'
import { openRealtime, type Realtime } from './realtime'
import { openStore } from './store'

export interface ServiceOptions {
  port: number
  folder: string
  appOrigins: string[]
}

export async function startService({ port, folder, appOrigins }: ServiceOptions) {
  const services = { store: openStore(folder), realtime: undefined as unknown as Realtime }
  const serviceOrigin = `http://127.0.0.1:${port}`
  const auth = await openAuth({ store: services.store, serviceOrigin, appOrigins })
  const app = await createHttp(services, appOrigins)
  app.route('/', auth.routes)
  const http = await new Promise<Server>((resolve) => {
    const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () =>
      resolve(server as Server),
    ) as Server
  })
  services.realtime = openRealtime(http, appOrigins)
  return {
    ...services,
    async close() {
      await services.realtime.close()
      services.store.database.close()
    },
  }
}
