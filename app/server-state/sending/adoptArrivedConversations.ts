import type { OmbrixClient } from '@api/client'
import { partialMatchKey, type QueryClient } from '@tanstack/vue-query'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { readBeginning } from './askLaboratory'
import { destinationRows, isCopyOf } from './isCopyOf'
import { mayHaveArrived, type SendOperation } from './sendLifecycle'
import type { MessageSendState } from './sendState'

interface Options {
  api: OmbrixClient
  queryClient: QueryClient
  sends: MessageSendState
}

/**
 * If both the response and the events of a new conversation are lost, it only shows up in the conversation
 * list. The first message of each newer conversation is compared.
 */
export function adoptArrivedConversations({ api, queryClient, sends }: Options) {
  const checked = new Set<string>()

  async function check(uid: string, { localMessageId, currentTrackingId, snapshot }: SendOperation) {
    const { after } = snapshot
    for (const { id, createdAt } of destinationRows(queryClient, uid, snapshot) ?? []) {
      const name = `${localMessageId}:${id}`
      if (after === null || createdAt <= after || checked.has(name)) continue
      checked.add(name)
      const page = await readBeginning(api, snapshot, id).catch(() => undefined)
      const [first] = page?.messages ?? []
      if (!first) checked.delete(name)
      if (!first || !isCopyOf({ uid, ...snapshot }, first) || sends.acknowledgedMessages.has(first.id))
        continue
      const arrived = { canonicalConversationId: id, messages: [first] }
      sends.acknowledge({ ownerUid: uid, trackingId: currentTrackingId, ...arrived })
      return
    }
  }

  function findArrived() {
    for (const operation of sends.lifecycle.list())
      if (sends.ownerUid && !operation.snapshot.conversationId && mayHaveArrived(operation))
        void check(sends.ownerUid, operation)
  }

  sends.lifecycle.subscribe(findArrived)
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return
    if (partialMatchKey(event.query.queryKey, conversationQueryKeys.lists(sends.ownerUid))) findArrived()
  })
}
