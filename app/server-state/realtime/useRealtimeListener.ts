import type { Listeners, ServiceEvents } from '@api/events'
import { onScopeDispose } from 'vue'
import { validateEvent } from './eventValidators'
import { useRealtime } from './useRealtime'

/** Listens to a realtime event until the calling scope ends. Invalid payloads are dropped. */
export function useRealtimeListener<Name extends keyof ServiceEvents>(
  name: Name,
  listener: Listeners<ServiceEvents>[Name],
) {
  const { channel } = useRealtime()
  const hear = (raw: unknown) => {
    const payload = validateEvent(name, raw)
    if (payload) listener(payload)
  }
  channel.on(name, hear)
  onScopeDispose(() => channel.off(name, hear))
}
