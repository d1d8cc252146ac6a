import { serviceEvents } from '@api/events'
import type { QueryClient } from '@tanstack/vue-query'
import { changedRecordsOf } from '../cache/changedRecords'
import { callSafely } from '../realtime/callSafely'
import type { EventSource } from '../realtime/identityGate'

/** Marks what follows the records of each event as stale. */
export function bindChangedRecords({
  source,
  queryClient,
}: {
  source: EventSource
  queryClient: QueryClient
}) {
  const { mark } = changedRecordsOf(queryClient)
  const listeners = Object.entries(serviceEvents).map(([event, { changes }]) => {
    const kindsIn = typeof changes === 'function' ? changes : () => changes
    const listener = (payload: unknown) => callSafely(() => mark(kindsIn(payload as never)))
    return [event, listener] as const
  })
  for (const [event, listener] of listeners) source.on(event, listener)
  return {
    dispose() {
      for (const [event, listener] of listeners) source.off(event, listener)
    },
  }
}
