import type { OmbrixClient } from '@api/client'
import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import type { Ref } from 'vue'
import type { AccessLossReconciler } from '../../access/accessLossReconciler'
import { readAgain } from '../../cache/readAgain'
import type { RealtimeNotices } from '../../notices/realtimeNotices'
import type { MessageSendState } from '../../sending/sendState'
import type { ConversationStreamRuntime } from '../../stream/streamRuntime'
import { createIdentityGate, type EventSource } from '../identityGate'
import { bindBrainEvents } from './bindBrainEvents'
import { bindConversationEvents } from './bindConversationEvents'
import { bindWorkspaceEvents } from './bindWorkspaceEvents'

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
      predicate: ({ queryKey }) => queryKey[1] === uid && followsEvents(queryKey),
    })
  }

  gate.on('error', notices.onSocketError)
  bindConversationEvents(gate, options)
  bindWorkspaceEvents(gate, options)
  bindBrainEvents(gate, options)
  return gate
}

/** Refetched here. `streamBinder` refetches conversations and messages, `accessLoss` the workspace list. */
function followsEvents([domain, , kind]: QueryKey) {
  if (domain === 'workspace') return kind !== 'list'
  return ['folder', 'brain', 'favorite-models', 'council', 'research'].includes(String(domain))
}
