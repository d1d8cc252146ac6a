import { onScopeDispose } from 'vue'
import type { Listeners, ServiceEvents } from '../../../api/events'
import { useRealtime } from '../../server-state/useRealtime'

/** Hears an event of the service as long as the caller lives. */
export function useRealtimeListener<Name extends keyof ServiceEvents>(
  name: Name,
  listener: Listeners<ServiceEvents>[Name],
) {
  const { socket } = useRealtime()
  const on = socket.on as (event: string, listener: unknown) => void
  const off = socket.off as (event: string, listener: unknown) => void
  on.call(socket, name, listener)
  onScopeDispose(() => off.call(socket, name, listener))
}
