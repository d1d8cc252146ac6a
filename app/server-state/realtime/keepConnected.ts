import { useEventListener } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import { createRealtimeConnectionController } from './connectionController'
import type { RealtimeChannel } from './realtimeChannel'
import { createRealtimeSocket, type RealtimeSocketOptions } from './realtimeSocket'

/** Connects the channel's socket for the signed-in user. Returns a function that disconnects it. */
export function keepConnected(
  channel: RealtimeChannel,
  settledUid: Readonly<Ref<string | null>>,
  options: RealtimeSocketOptions,
) {
  const connection = createRealtimeSocket(options)
  const controller = createRealtimeConnectionController(connection)
  channel.join(connection)
  // While a phone sleeps, the timer stands still that would notice a dead connection. This compares the time.
  const stopLooking = useEventListener(document, 'visibilitychange', () =>
    connection.socket.io.engine?._hasPingExpired(),
  )
  const stopWatching = watch(settledUid, controller.onSettledUid, { immediate: true, flush: 'sync' })
  return () => {
    stopLooking()
    stopWatching()
    controller.dispose()
  }
}
