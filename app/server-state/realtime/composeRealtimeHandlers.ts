import { type Ref, watch } from 'vue'
import { forgetConversationRegistries } from '../conversations/conversationWriters'
import { bindMessageEvents, bindReactionEvents } from '../messages/messageBinder'
import { bindConversationStreams } from '../stream/streamBinder'
import { bindDomainEvents, type DomainEventOptions } from './events/bindDomainEvents'

export interface RealtimeHandlerOptions extends DomainEventOptions {
  /** The conversation whose room this window is in. */
  activeConversationId: Readonly<Ref<string | null>>
  /** The conversation on screen, on pages that join no room. */
  shownConversationId?: Readonly<Ref<string | null>>
}

/** Everything that listens to the service's events, for one user at a time. */
export function composeRealtimeHandlers(options: RealtimeHandlerOptions) {
  const { settledUid, queryClient, messageSends, streams, notices } = options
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
    bindConversationStreams({ ...options, ...notices }),
    bindDomainEvents(options),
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
