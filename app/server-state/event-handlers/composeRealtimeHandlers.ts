import { type Ref, watch } from 'vue'
import { forgetConversationRegistries } from '../conversations/conversationWriters'
import { bindConversationStreams } from '../stream/streamBinder'
import { bindChangedRecords } from './bindChangedRecords'
import { bindDomainEvents, type DomainEventOptions } from './bindDomainEvents'
import { bindMessageEvents, bindReactionEvents } from './messageBinder'

export interface RealtimeHandlerOptions extends DomainEventOptions {
  /** The conversation whose socket room this window has joined. */
  activeConversationId: Readonly<Ref<string | null>>
  /** The conversation on screen, on pages that don't join its room. */
  shownConversationId?: Readonly<Ref<string | null>>
}

/** Binds all realtime handlers for the current user. */
export function composeRealtimeHandlers(options: RealtimeHandlerOptions) {
  const { settledUid, queryClient, messageSends, streams, notices } = options
  let ownerUid = messageSends.ownerUid === streams.ownerUid ? messageSends.ownerUid : null

  // Must run before the binders' own watchers, which check the stores' owner.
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
    bindChangedRecords(options),
  ]

  return {
    dispose() {
      stopWatching()
      for (const binder of binders) binder.dispose()
      forgetConversationRegistries(queryClient)
      messageSends.setOwner(null)
      streams.reset(null)
    },
  }
}
