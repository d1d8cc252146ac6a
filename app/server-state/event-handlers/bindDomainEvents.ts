import type { OmbrixClient } from '@api/client'
import type { ServiceEvents } from '@api/events'
import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import type { Ref } from 'vue'
import type { AccessLossReconciler } from '../access/accessLossReconciler'
import { readAgain } from '../cache/readAgain'
import { createIdentityGate, type EventHandlers, type EventSource } from '../realtime/identityGate'
import type { MessageSendState } from '../sending/sendState'
import type { ConversationStreamRuntime } from '../stream/streamRuntime'
import { brainEvents } from './brainEvents'
import { conversationEvents } from './conversationEvents'
import type { RealtimeNotices } from './realtimeNotices'
import { workspaceEvents } from './workspaceEvents'

/** `serviceEvents` says all about them. */
type OnlyMakesStale = 'conversation:brain_linked' | 'brain:entry_enriched' | 'workspace:members_updated'

/** By `messageBinder`, `streamBinder`, `identityGate` and `useConversationPresence`. */
type HandledElsewhere =
  | 'handshake'
  | 'unauthorized'
  | `conversation:${'message' | 'message_reaction_added' | 'status_changed'}`
  | `conversation:${'stream_chunk' | 'stream_ended' | 'stream_error'}`
  | `conversation:${'user_joined' | 'user_left' | 'typing' | 'compaction_started'}`

type DomainEvent = Exclude<keyof ServiceEvents, OnlyMakesStale | HandledElsewhere>

export interface DomainEventOptions {
  source: EventSource
  api: OmbrixClient
  settledUid: Readonly<Ref<string | null>>
  queryClient: QueryClient
  accessLoss: AccessLossReconciler
  messageSends: MessageSendState
  streams: ConversationStreamRuntime
  notices: RealtimeNotices
}

/** Writes events about conversations, workspaces, folders and Brains into the cache. */
export function bindDomainEvents(options: DomainEventOptions) {
  const { source, settledUid, queryClient, accessLoss, messageSends, streams, notices } = options
  const gate = createIdentityGate({
    source,
    settledUid,
    fallbackUid: () => messageSends.ownerUid,
    owns: (uid) => messageSends.ownerUid === uid && streams.ownerUid === uid,
    onHandshake: catchUp,
  })

  /** Events sent while disconnected are lost, so everything they may have changed is refetched. */
  function catchUp() {
    const uid = gate.liveUid()
    if (!uid) return
    void accessLoss.handleWorkspaceAccessLost(uid)
    void readAgain(queryClient, {
      predicate: ({ queryKey }) => queryKey.includes(uid) && isReadOnReconnect(queryKey),
    })
  }

  const handlers: EventHandlers<DomainEvent> = {
    error: notices.onSocketError,
    ...conversationEvents(options),
    ...workspaceEvents(options),
    ...brainEvents(options),
  }
  const bind = <Name extends DomainEvent>(name: Name) => gate.on(name, handlers[name])
  for (const name of Object.keys(handlers) as DomainEvent[]) bind(name)
  return gate
}

/** Refetched here. `streamBinder` refetches conversations and messages, `accessLoss` the workspace list. */
function isReadOnReconnect([domain, , kind]: QueryKey) {
  if (domain === 'workspace') return kind !== 'list'
  if (domain === 'models') return kind === 'accessible'
  return ['user', 'folder', 'brain', 'favorite-models', 'council', 'research', 'subscription'].includes(
    String(domain),
  )
}
