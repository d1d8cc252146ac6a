import type { Server as HttpServer } from 'node:http'
import { Server } from 'socket.io'
import type { ClientEvents, Listeners, ServiceEvents } from '../api/events'
import type { Services } from './route'

export type Realtime = ReturnType<typeof openRealtime>

/** The event channel: one socket per window, authorised by the same token as the calls. */
export function openRealtime(http: HttpServer, appOrigins: string[], identify: Services['identify']) {
  const server = new Server<Listeners<ClientEvents>, Listeners<ServiceEvents>>(http, {
    transports: ['websocket'],
    cors: { origin: appOrigins, credentials: true },
  })

  server.on('connection', async (socket) => {
    const user = await identify(socket.handshake.auth.token)
    if (!user) {
      socket.emit('unauthorized', {})
      socket.disconnect()
      return
    }
    socket.join(`user:${user.uid}`)
    socket.emit('handshake', {})
  })

  return {
    /** Sends an event to every window of these people. */
    tell<Name extends keyof ServiceEvents>(uids: string[], event: Name, payload: ServiceEvents[Name]) {
      if (uids.length === 0) return
      const rooms = server.to(uids.map((uid) => `user:${uid}`))
      ;(rooms.emit as (event: string, payload: unknown) => void)(event, payload)
    },
    close: () => server.close(),
  }
}
