import type { Server as HttpServer } from 'node:http'
import { Server, type Socket } from 'socket.io'
import type { ClientEvents, Listeners, ServiceEvents } from '../api/events'
import { requireConversation } from './conversations'
import { isOwnHost } from './ownHost'
import { ServiceError, type Services, type ServiceUser } from './route'

export type Realtime = ReturnType<typeof openRealtime>

type Payload<Name extends keyof ServiceEvents> = ServiceEvents[Name]
type ServiceSocket = Socket<Listeners<ClientEvents>, Listeners<ServiceEvents>, object, WindowState>

interface WindowState {
  /** The conversation on its page, and who looks at it. */
  open?: Payload<'conversation:user_joined'>
}

/** The event channel: one socket per window, authorised by the same token as the calls. */
export function openRealtime(
  http: HttpServer,
  appOrigins: string[],
  { store, identify }: Pick<Services, 'store' | 'identify'>,
) {
  const server = new Server<Listeners<ClientEvents>, Listeners<ServiceEvents>, object, WindowState>(http, {
    transports: ['websocket'],
    cors: { origin: appOrigins, credentials: true },
    allowRequest: (request, decide) => decide(null, isOwnHost(request)),
  })

  server.on('connection', async (socket) => {
    const { Authorization: bearer } = socket.handshake.auth
    const user = await identify(typeof bearer === 'string' && bearer.replace(/^Bearer /, ''))
    if (!user) {
      socket.emit('unauthorized', {})
      socket.disconnect()
      return
    }
    listen(socket, user)
    socket.join(userRoom(user.uid))
    if (user.sessionId) socket.join(sessionRoom(user.sessionId))
    socket.emit('handshake', {})
  })

  /** Whether one of the person's windows shows the conversation. */
  function isPresent(conversationId: string, uid: string) {
    const windows = server.sockets.adapter.rooms.get(userRoom(uid)) ?? []
    return [...windows].some(
      (id) => server.sockets.sockets.get(id)?.data.open?.conversationId === conversationId,
    )
  }

  function mayRead(conversationId: string, uid: string) {
    try {
      return Boolean(requireConversation(store, conversationId, uid))
    } catch {
      return false
    }
  }

  function leave(socket: ServiceSocket) {
    const { open } = socket.data
    if (!open) return
    const room = conversationRoom(open.conversationId)
    socket.data.open = undefined
    socket.leave(room)
    if (!isPresent(open.conversationId, open.userId)) socket.to(room).emit('conversation:user_left', open)
  }

  function listen(socket: ServiceSocket, user: ServiceUser) {
    socket.on('conversation:join', (payload) => {
      leave(socket)
      try {
        const { id } = requireConversation(store, String(payload?.conversationId), user.uid)
        const open = { conversationId: id, userId: user.uid, userName: user.name }
        const isNew = !isPresent(id, user.uid)
        socket.data.open = open
        socket.join(conversationRoom(id))
        if (isNew) socket.to(conversationRoom(id)).emit('conversation:user_joined', open)
      } catch (error) {
        socket.emit('error', { message: error instanceof ServiceError ? error.code : 'INTERNAL_ERROR' })
      }
    })
    socket.on('conversation:typing', (payload) => {
      const { open } = socket.data
      if (!open || open.conversationId !== payload?.conversationId) return
      socket.to(conversationRoom(open.conversationId)).emit('conversation:typing', open)
    })
    socket.on('disconnect', () => leave(socket))
  }

  function send<Name extends keyof ServiceEvents>(rooms: string[], event: Name, payload: Payload<Name>) {
    if (rooms.length === 0) return
    store.afterCommit(() => {
      const target = server.to(rooms)
      ;(target.emit as (event: string, payload: unknown) => void).call(target, event, payload)
    })
  }

  return {
    /** Sends an event to every window of these people. */
    tell<Name extends keyof ServiceEvents>(uids: string[], event: Name, payload: Payload<Name>) {
      send(uids.map(userRoom), event, payload)
    },
    /** To everybody who has the conversation open, and to these people anywhere, while they may read it. */
    tellConversation<Name extends keyof ServiceEvents>(
      conversationId: string,
      uids: string[],
      event: Name,
      payload: Payload<Name>,
    ) {
      const readers = uids.filter((uid) => mayRead(conversationId, uid))
      send([conversationRoom(conversationId), ...readers.map(userRoom)], event, payload)
    },
    /** For people who lost access: what they had open may no longer be theirs to follow. */
    closeConversations(uids: string[]) {
      store.afterCommit(() => {
        for (const socket of server.sockets.sockets.values()) {
          const { open } = socket.data
          if (open && uids.includes(open.userId) && !mayRead(open.conversationId, open.userId)) leave(socket)
        }
      })
    },
    closeSession: (sessionId: string) => server.in(sessionRoom(sessionId)).disconnectSockets(true),
    cutSockets: (uids: string[]) => server.in(uids.map(userRoom)).disconnectSockets(true),
    close: () => server.close(),
  }
}

const userRoom = (uid: string) => `user:${uid}`
const sessionRoom = (id: string) => `session:${id}`
const conversationRoom = (id: string) => `conversation:${id}`
