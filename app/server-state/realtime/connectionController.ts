import { watch } from 'vue'
import type { RealtimeSocket } from './realtimeSocket'

const FIRST_REOPEN_MS = 1_000
const LAST_REOPEN_MS = 60_000

/** Connects while a user is signed in, and reconnects when the user changes. */
export function createRealtimeConnectionController({ socket, status, connect, disconnect }: RealtimeSocket) {
  let connectedUid = ''
  let delay = FIRST_REOPEN_MS
  let reopening: ReturnType<typeof setTimeout> | undefined

  // Socket.IO reconnects after network failures by itself, but not after the server has closed the
  // connection.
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
