import { useService } from '@/foundation/runtime/services'
import type { RealtimeChannel } from './realtimeChannel'

export interface RealtimeClient {
  /** Resolves after the first handshake, or when that takes too long. */
  firstHandshake: Promise<void>
  /** For events that only one screen handles, and for sending. */
  channel: RealtimeChannel
  /**
   * Sets the conversation on screen, whose answers raise no notice. Unless `room` is false, this also
   * joins its socket room, for typing events and other people's live answers.
   */
  setActiveConversation: (conversationId: string | null, options?: { room?: boolean }) => void
}

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $realtime: RealtimeClient
  }
}

export function useRealtime(): RealtimeClient {
  return useService('$realtime')
}
