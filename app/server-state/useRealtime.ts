import type { Socket } from 'socket.io-client'
import type { Ref } from 'vue'
import type { ClientEvents, Listeners, ServiceEvents } from '../../api/events'
import { useService } from '../shell/foundation/services'
import type { SocketStatus } from './realtime/realtimeSocket'

export interface RealtimeClient {
  /** To listen to events that only one screen cares for, and to send the few that the client sends. */
  socket: Socket<Listeners<ServiceEvents>, Listeners<ClientEvents>>
  status: Readonly<Ref<SocketStatus>>
  /**
   * The conversation on screen: its answers raise no notice. Unless `room` is false, the window also joins its
   * room, for typing notices and live answers of others.
   */
  setActiveConversation: (conversationId: string | null, options?: { room?: boolean }) => void
}

declare module '../shell/foundation/services' {
  interface AppServices {
    $realtime: RealtimeClient
  }
}

export function useRealtime(): RealtimeClient {
  return useService('$realtime')
}
