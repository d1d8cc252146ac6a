import type { QueryClient } from '@tanstack/vue-query'
import { type Ref, watch } from 'vue'
import { forgetConversationRegistries } from '../conversationWriters'
import { bindMessageEvents, bindReactionEvents } from '../messages/messageBinder'
import type { Persistence } from '../persistence'
import type { MessageSendState } from '../sending/sendState'
import { bindConversationStreams, type StreamCallbacks } from '../stream/streamBinder'
import type { ConversationStreamRuntime } from '../stream/streamRuntime'
import type { EventSource } from './identityGate'

export interface RealtimeHandlerOptions extends StreamCallbacks {
  source: EventSource
  settledUid: Readonly<Ref<string | null>>
  /** The conversation whose room this window is in. */
  activeConversationId: Readonly<Ref<string | null>>
  queryClient: QueryClient
  persistence: Persistence
  messageSends: MessageSendState
  streams: ConversationStreamRuntime
}

/** Everything that listens to the service's events, for one user at a time. */
export function composeRealtimeHandlers(options: RealtimeHandlerOptions) {
  const { settledUid, queryClient, persistence, messageSends, streams } = options
  let ownerUid = messageSends.ownerUid === streams.ownerUid ? messageSends.ownerUid : null

  // Before the binders' own watchers: they ask whom the stores belong to.
  const stopWatching = watch(
    settledUid,
    (uid) => {
      if (uid === null) return
      if (ownerUid && ownerUid !== uid) forgetConversationRegistries(queryClient, ownerUid)
      ownerUid = uid || null
      messageSends.setOwner(ownerUid)
      streams.setOwner(ownerUid)
    },
    { immediate: true, flush: 'sync' },
  )

  const binders = [
    bindMessageEvents(options),
    bindReactionEvents(options),
    bindConversationStreams({ ...options, persistence: persistence.conversation }),
  ]

  return {
    dispose() {
      stopWatching()
      for (const binder of binders) binder.dispose()
      forgetConversationRegistries(queryClient)
      messageSends.reset(null)
      streams.reset(null)
    },
  }
}
