import type { Listeners, ServiceEvents } from '@api/events'
import { onScopeDispose } from 'vue'
import { useRealtime } from './useRealtime'

/** Listens to a realtime event until the calling scope ends. */
export function useRealtimeListener<Name extends keyof ServiceEvents>(
  name: Name,
  listener: Listeners<ServiceEvents>[Name],
) {
  const { channel } = useRealtime()
  const hear = listener as (payload: unknown) => void
  channel.on(name, hear)
  onScopeDispose(() => channel.off(name, hear))
}
