import type { OmbrixClient } from '@api/client'
import type { SendResult } from '@api/records'
import { MutationObserver, type QueryClient } from '@tanstack/vue-query'
import { untranslatedMessage } from '@/ui/errors/errorText'
import { refuseProvisionalId } from '../conversations/conversationIds'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { askLaboratory } from './askLaboratory'
import { classifySendError } from './sendFailure'
import type { SendOperation } from './sendLifecycle'
import { applySendResult, checkSendResult } from './sendResult'
import type { SendSnapshot } from './sendSnapshot'
import type { MessageSendState } from './sendState'
import { userLocationOptions } from './userLocation'
import { withoutDeleted } from './withoutDeleted'

export interface SendServices {
  api: OmbrixClient
  queryClient: QueryClient
  sends: MessageSendState
}

/** Sends a message once and records the outcome in the lifecycle. */
export async function runSendAttempt(services: SendServices, operation: SendOperation) {
  const { api, queryClient, sends } = services
  const { localMessageId, currentTrackingId: trackingId, snapshot } = operation
  const { conversationId, workspaceId } = snapshot
  const uid = sends.ownerUid
  if (!uid) return
  const mutationFn = async () =>
    snapshot.laboratory
      ? askLaboratory(services, operation)
      : checkSendResult(await request(api, trackingId, snapshot), { trackingId, conversationId })
  sends.requestsUnderWay.add(localMessageId)
  try {
    const result = await new MutationObserver(queryClient, { mutationFn, networkMode: 'always' }).mutate()
    if (sends.ownerUid !== uid || !result) return
    sends.acknowledgeResult(result)
    const isNewConversation = conversationId === null
    applySendResult(queryClient, uid, { result, isNewConversation, workspaceId })
  } catch (error) {
    const amended = await withoutDeleted(snapshot, error)
    if (amended !== snapshot) sends.lifecycle.amend(localMessageId, amended)
    const failure = classifySendError(error)
    // The event may be late or lost. While the cache says idle, the message would be resent at once.
    if (failure.code === 'conversation-busy' && conversationId) {
      const queryKey = conversationQueryKeys.detail(uid, conversationId)
      await queryClient.invalidateQueries({ queryKey, exact: true, refetchType: 'all' })
    }
    // After an expired session, its writer reads it when signed in again.
    const isStillHere = sends.ownerUid === uid
    const message = isStillHere && failure.message ? (untranslatedMessage(error) ?? null) : null
    sends.lifecycle.recordFailure(trackingId, { ...failure, message })
  } finally {
    sends.requestsUnderWay.delete(localMessageId)
  }
}

function request(api: OmbrixClient, trackingId: string, snapshot: SendSnapshot): Promise<SendResult> {
  const { kind, workspaceId, conversationId, folderId, content, askFrom, brainId, reasoning } = snapshot
  refuseProvisionalId(conversationId)
  if (kind === 'message') return api.createMessage({ conversationId: conversationId!, content, trackingId })
  const ask = {
    workspaceId,
    conversationId,
    folderId,
    content,
    askFrom: askFrom!,
    trackingId,
    ...(snapshot.attachmentIds.length && { attachments: [...snapshot.attachmentIds] }),
    ...(brainId && { brainId }),
    ...(reasoning && { reasoning }),
  }
  return api.createMessageAskingAI(ask, ...userLocationOptions())
}
