import type { OmbrixClient } from '@api/client'
import { readAgain } from '../cache/readAgain'
import { refetchConversationHistory } from '../messages/messageHistoryWriters'
import { laboratoryKeysOf } from '../query-keys/laboratoryQueryKeys'
import { COUNCIL_HISTORY_SCOPE } from '../query-keys/messageQueryKeys'
import type { SendServices } from './runSendAttempt'
import type { SendOperation } from './sendLifecycle'
import type { SendSnapshot } from './sendSnapshot'

/** Events usually come before the response. */
const EVENT_PATIENCE_MS = 3_000

/**
 * Sends a question to a laboratory. The response contains no ids: they come with events or, if those are
 * lost, by reading what is stored.
 */
export async function askLaboratory({ api, queryClient, sends }: SendServices, operation: SendOperation) {
  const { localMessageId, currentTrackingId: trackingId, snapshot } = operation
  const { workspaceId, conversationId, content, attachmentIds, laboratory } = snapshot
  const uid = sends.ownerUid!

  function readStored() {
    const status = sends.ownerUid === uid && sends.lifecycle.get(localMessageId)?.status
    if (!status || status === 'ACKNOWLEDGED') return
    const { byUser, conversations } = laboratoryKeysOf(workspaceId)!
    for (const queryKey of [byUser(uid), conversations(uid)])
      void readAgain(queryClient, { queryKey, refetchType: 'all' })
    if (conversationId) void refetchConversationHistory(queryClient, uid, conversationId)
  }

  const request = {
    trackingId,
    prompt: content,
    ...(conversationId && { conversationId }),
    ...(attachmentIds.length && { attachments: attachmentIds }),
    ...laboratory,
  }
  try {
    await api[workspaceId === COUNCIL_HISTORY_SCOPE ? 'askCouncil' : 'askAgenticResearch'](request as never)
    setTimeout(readStored, EVENT_PATIENCE_MS)
  } catch (error) {
    // Also the presets or models, which may have changed.
    readStored()
    throw error
  }
}

/** The first messages of a new conversation. */
export function readBeginning(api: OmbrixClient, { workspaceId, laboratory }: SendSnapshot, id: string) {
  const limit = 30
  if (!laboratory) return api.getMessages(workspaceId, id, { limit })
  const isCouncil = workspaceId === COUNCIL_HISTORY_SCOPE
  const read = isCouncil ? api.getCouncilConversationMessages : api.getAgenticResearchConversationMessages
  return read(id, { page: 1, limit })
}
