import { useService } from '@/foundation/runtime/services'
import type { RealtimeChannel } from './realtimeChannel'

export interface RealtimeClient {
  /** Resolves after the first handshake, or when that takes too long. */
  firstHandshake: Promise<void>
  /** To listen to events that only one screen cares for, and to send the few that the client sends. */
  channel: RealtimeChannel
  /**
   * The conversation on screen: its answers raise no notice. Unless `room` is false, the window also joins its
   * room, for typing notices and live answers of others.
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
