import { watch } from 'vue'
import type { RealtimeSocket } from './realtimeSocket'

const FIRST_REOPEN_MS = 1_000
const LAST_REOPEN_MS = 60_000

/** Keeps the connection open while a user is settled, and never carries one user's over to the next. */
export function createRealtimeConnectionController({ socket, status, connect, disconnect }: RealtimeSocket) {
  let connectedUid = ''
  let delay = FIRST_REOPEN_MS
  let reopening: ReturnType<typeof setTimeout> | undefined

  // The protocol client mends a lost network by itself, but gives up when the service closed the connection.
  socket.on('handshake', () => {
    delay = FIRST_REOPEN_MS
  })
  const stopWatching = watch(
    status,
    (now) => {
      clearTimeout(reopening)
      if (now !== 'disconnected' || !connectedUid || socket.active) return
      reopening = setTimeout(connect, delay)
      delay = Math.min(delay * 2, LAST_REOPEN_MS)
    },
    { flush: 'sync' },
  )

  return {
    onSettledUid(uid: string | null) {
      if (uid === null || uid === connectedUid) return
      clearTimeout(reopening)
      delay = FIRST_REOPEN_MS
      connectedUid = uid
      disconnect()
      if (uid) connect()
    },
    dispose() {
      stopWatching()
      clearTimeout(reopening)
      disconnect()
    },
  }
}
