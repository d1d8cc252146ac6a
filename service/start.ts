import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { type HttpBindings, serve } from '@hono/node-server'
import { failInterruptedAnswers } from './answers/runAnswer'
import { identifyToken } from './auth/identify'
import { openAuth } from './auth/openAuth'
import { createOutbox } from './auth/outbox'
import { moveAddresses } from './files'
import { createHttp } from './http'
import { isOwnHost } from './ownHost'
import { welcomePerson } from './people'
import { openRealtime } from './realtime'
import type { Services, ServiceUser } from './route'
import { openStore } from './store'
import { createTestControl } from './testing/control'

type Fetch = (request: Request, env: HttpBindings) => Response | Promise<Response>

export interface ServiceOptions {
  port: number
  folder: string
  appOrigins: string[]
  /** Tests may replace the sign-in. */
  identify?: Services['identify']
  pace?: number
  /** Lets tests play trouble over HTTP. */
  testing?: boolean
  /** Runs before the first call is answered. */
  prepare?: (services: Services, createAccount: CreateAccount) => Promise<void>
}

/** Creates an account whose address counts as verified. */
export type CreateAccount = (account: {
  name: string
  email: string
  password: string
}) => Promise<ServiceUser>

export async function startService({
  port,
  folder,
  appOrigins,
  identify = identifyToken,
  pace = 1,
  testing = false,
  prepare,
}: ServiceOptions) {
  // Listens first: the data may belong to another service, which has the port.
  let answer: Fetch = () => new Response(null, { status: 503 })
  const http = await new Promise<Server>((resolve) => {
    const fetch = (request: Request, env: unknown) => {
      const bindings = env as HttpBindings
      return isOwnHost(bindings.incoming) ? answer(request, bindings) : new Response(null, { status: 403 })
    }
    const server = serve({ fetch, port, hostname: '127.0.0.1' }, () => resolve(server as Server)) as Server
  })
  const store = openStore(folder)
  failInterruptedAnswers(store)
  const origin = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
  moveAddresses(store, origin)

  const realtime = openRealtime(http, appOrigins, { store, identify })
  const outbox = createOutbox()
  const services: Services = {
    store,
    realtime,
    outbox,
    origin,
    appOrigins,
    identify,
    answers: new Map(),
    pace,
  }
  const auth = await openAuth({
    store,
    outbox,
    serviceOrigin: origin,
    appOrigins,
    onUserCreated: (user) => welcomePerson(store, user),
    onSessionEnded: realtime.closeSession,
  })
  const control = testing ? createTestControl(services, auth.createAccount) : undefined
  const app = await createHttp(services, control)
  app.route('/', auth.routes)
  await prepare?.(services, auth.createAccount)
  store.markComplete()
  answer = app.fetch

  return {
    ...services,
    createAccount: auth.createAccount,
    async close() {
      const stopped = Promise.all([...services.answers.values()].map((running) => running.stop()))
      // On a full disk, they can't end.
      await Promise.race([stopped, pause(5000, undefined, { ref: false })])
      await realtime.close()
      store.close()
    },
  }
}
