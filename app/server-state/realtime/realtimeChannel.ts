import { computed, shallowRef } from 'vue'
import type { EventSource } from './identityGate'
import type { RealtimeSocket } from './realtimeSocket'

export type RealtimeChannel = ReturnType<typeof createRealtimeChannel>

/** Collects listeners from the start. The Socket.IO client loads later and joins then. */
export function createRealtimeChannel() {
  const connection = shallowRef<RealtimeSocket>()
  let early: Parameters<EventSource['on']>[] = []

  const source: EventSource = {
    on(event, listener) {
      if (connection.value) connection.value.socket.on(event, listener)
      else early.push([event, listener])
    },
    off(event, listener) {
      if (connection.value) connection.value.socket.off(event, listener)
      else early = early.filter((known) => known[0] !== event || known[1] !== listener)
    },
    emit: (event, payload) => connection.value?.socket.emit(event, payload),
  }

  return {
    ...source,
    /** Dropped if disconnected. */
    emitVolatile(event: string, payload: unknown) {
      connection.value?.socket.volatile.emit(event, payload)
    },
    status: computed(() => connection.value?.status.value ?? 'connecting'),
    /** Adds all listeners before the socket connects. */
    join(loaded: RealtimeSocket) {
      for (const [event, listener] of early) loaded.socket.on(event, listener)
      early = []
      connection.value = loaded
    },
  }
}
