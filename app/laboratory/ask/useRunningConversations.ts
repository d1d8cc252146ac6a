import { shallowReactive } from 'vue'
import { useRealtimeListener } from '@/server-state/realtime/useRealtimeListener'

/** Bridges the time between a question's acknowledgement and the conversation's own status. */
export function useRunningConversations() {
  const running = shallowReactive(new Set<string>())
  /** An acknowledgement that arrives after its run has ended must not mark it again. */
  const ended = new Set<string>()

  function end({ conversationId }: { conversationId: string }) {
    running.delete(conversationId)
    ended.add(conversationId)
  }

  useRealtimeListener('conversation:stream_error', end)
  useRealtimeListener('conversation:status_changed', (event) => {
    if (event.status === 'IDLE') end(event)
  })
  // A run may have ended while the socket was down. Statuses are refetched now, and they decide.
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
