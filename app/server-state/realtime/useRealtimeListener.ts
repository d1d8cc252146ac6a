import type { Listeners, ServiceEvents } from '@api/events'
import { onScopeDispose } from 'vue'
import { useRealtime } from './useRealtime'

/** Hears an event of the service as long as the caller lives. */
export function useRealtimeListener<Name extends keyof ServiceEvents>(
  name: Name,
  listener: Listeners<ServiceEvents>[Name],
) {
  const { channel } = useRealtime()
  const hear = listener as (payload: unknown) => void
  channel.on(name, hear)
  onScopeDispose(() => channel.off(name, hear))
}
