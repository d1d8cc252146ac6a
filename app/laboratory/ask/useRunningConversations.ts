import { shallowReactive } from 'vue'
import { useRealtimeListener } from '@/server-state/realtime/useRealtimeListener'

/** Marks conversations as running between the acknowledgement and the first status event. */
export function useRunningConversations() {
  const running = shallowReactive(new Set<string>())
  /** Finished runs, to ignore late acknowledgements. */
  const ended = new Set<string>()

  function end({ conversationId }: { conversationId: string }) {
    running.delete(conversationId)
    ended.add(conversationId)
  }

  useRealtimeListener('conversation:stream_error', end)
  useRealtimeListener('conversation:status_changed', (event) => {
    if (event.status === 'IDLE') end(event)
  })
  // Cleared after a reconnect, since the refetched statuses are up to date.
  useRealtimeListener('handshake', () => running.clear())

  return {
    has: (conversationId: string | null) => conversationId !== null && running.has(conversationId),
    expectRun(conversationId: string | null) {
      if (conversationId) ended.delete(conversationId)
    },
    markRunning(conversationId: string) {
      if (!ended.has(conversationId)) running.add(conversationId)
    },
  }
}
