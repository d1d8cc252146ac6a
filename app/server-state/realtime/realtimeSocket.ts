import { io, type ManagerOptions, type Socket, type SocketOptions } from 'socket.io-client'
import { type Ref, readonly, ref } from 'vue'

export type SocketStatus = 'disconnected' | 'connecting' | 'connected'

export interface RealtimeSocketOptions {
  endpoint: string
  getToken: (options: { forceRefresh: boolean }) => Promise<string>
  createSocket?: (endpoint: string, options: Partial<ManagerOptions & SocketOptions>) => Socket
}

export interface RealtimeSocket {
  socket: Socket
  status: Readonly<Ref<SocketStatus>>
  connect: () => void
  disconnect: () => void
}

/** The socket and its authorisation. `connectionController` decides when it is open. */
export function createRealtimeSocket({
  endpoint,
  getToken,
  createSocket = io,
}: RealtimeSocketOptions): RealtimeSocket {
  const status = ref<SocketStatus>('disconnected')
  let attempt = 0
  let forceRefresh = false
  let sawUnauthorized = false
  let reconnectPending = false

  // Socket.IO would take the endpoint's path for a namespace.
  const { origin, pathname } = new URL(endpoint)
  const socket = createSocket(origin, {
    path: `${pathname.replace(/\/$/, '')}/socket.io/`,
    autoConnect: false,
    transports: ['websocket'],
    auth: authorise,
  })

  /** Ignores a token that arrives after a newer attempt has started. */
  async function authorise(answer: (payload: object) => void) {
    const own = ++attempt
    const refresh = forceRefresh
    forceRefresh = false
    const payload = await getToken({ forceRefresh: refresh }).then(
      (token) => ({ Authorization: `Bearer ${token}` }),
      () => ({}),
    )
    if (own === attempt) answer(payload)
  }

  function open() {
    status.value = 'connecting'
    socket.connect()
  }

  socket.on('connect', () => {
    status.value = 'connected'
  })
  socket.on('connect_error', () => {
    status.value = 'disconnected'
  })
  socket.io.on('reconnect_attempt', () => {
    status.value = 'connecting'
  })
  socket.on('handshake', () => {
    sawUnauthorized = false
  })
  socket.on('unauthorized', () => {
    if (sawUnauthorized) return
    sawUnauthorized = true
    forceRefresh = true
    reconnectPending = true
  })
  socket.on('disconnect', () => {
    status.value = 'disconnected'
    attempt++
    if (!reconnectPending) return
    reconnectPending = false
    open()
  })

  return {
    socket,
    status: readonly(status),
    connect() {
      if (socket.connected) return
      sawUnauthorized = false
      forceRefresh = false
      reconnectPending = false
      open()
    },
    disconnect() {
      attempt++
      reconnectPending = false
      socket.disconnect()
      status.value = 'disconnected'
    },
  }
}
