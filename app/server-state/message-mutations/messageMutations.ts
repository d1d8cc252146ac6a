import { ClientError } from '@api/ClientError'
import type { ExportFormat } from '@api/operations/conversations'
import type { RegenerateRequest } from '@api/operations/messages'
import type { Message, SendResult } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { optimisticChange } from '../cache/optimisticChange'
import { readAgain } from '../cache/readAgain'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { refuseProvisionalId } from '../conversations/conversationIds'
import { replaceLastMessage } from '../conversations/conversationWriters'
import { refreshAfterMessageDeletion } from '../conversations/listRefresh'
import { flattenMessagePages, removeMessages, restoreMessages } from '../messages/historyPages'
import { cachedHistories, historyChange, removeMessagesAndPersist } from '../messages/messageHistoryWriters'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { applySendResult, checkSendResult, summaryOf } from '../sending/sendResult'
import { useMessageSendState } from '../sending/useMessageSendState'
import { userLocationOptions } from '../sending/userLocation'
import { useConversationStreamRuntime } from '../stream/useConversationStreamRuntime'
import {
  beginTurnReplacement,
  failTurnReplacement,
  reconcileTurnReplacement,
  seenUntil,
} from './turnReplacement'

/** Regenerates an answer or resends an edited question. Later messages are deleted. */
export function useRegenerateMessageMutation() {
  const queryClient = useService('$queryClient')
  const sends = useMessageSendState()
  const streams = useConversationStreamRuntime()

  function place(uid: string, { trackingId, conversationId }: RegenerateRequest, message: Message | null) {
    const event = { kind: 'message' as const, trackingId, conversationId, message }
    const replacedId = reconcileTurnReplacement(queryClient, uid, event)?.replacedMessageId
    if (replacedId) sends.replaceMessageIdentity(message, replacedId)
  }

  return usePrivateMutation<RegenerateRequest, SendResult>({
    mutationKey: ['message-turn-replacement'],
    async request(api, variables) {
      const { workspaceId, conversationId } = variables
      refuseProvisionalId(conversationId)
      // Later messages are deleted too, so there must be none that the person hasn't seen.
      const [newest] = (await api.getMessages(workspaceId, conversationId, { limit: 1 })).messages
      const seen = seenUntil(queryClient, variables)
      if (newest && seen && Date.parse(newest.createdAt) > Date.parse(seen)) {
        void readAgain(queryClient, {
          queryKey: messageQueryKeys.history(useAuthState().uid.value, workspaceId, conversationId),
        })
        throw new ClientError('http', 'NEWER_MESSAGES', { status: 409 })
      }
      return checkSendResult(await api.regenerateMessage(variables, ...userLocationOptions()), variables)
    },
    optimistic(uid, variables) {
      const { trackingId, conversationId } = variables
      const replacement = beginTurnReplacement(queryClient, uid, variables)
      sends.replacementsUnderWay.set(trackingId, conversationId)
      const { pendingAnswerId } = replacement
      // Hides the old answer's error; restored if the request fails.
      const bringBack = pendingAnswerId && streams.setAside(conversationId, pendingAnswerId)
      return {
        succeed() {
          sends.replacementsUnderWay.delete(trackingId)
          replacement.release()
        },
        fail(error) {
          sends.replacementsUnderWay.delete(trackingId)
          failTurnReplacement(queryClient, replacement, error)
          if (bringBack && replacement.isRolledBack) bringBack()
        },
      }
    },
    succeed(uid, result, variables) {
      if (deletedRecordsOf(queryClient).messages.has(result.userMessage.id)) return
      place(uid, variables, result.userMessage)
      place(uid, variables, result.assistantMessage)
      const { workspaceId } = variables
      const applied = { result, isNewConversation: false, workspaceId, isQuestionShown: true }
      applySendResult(queryClient, uid, applied)
    },
  })
}

/** Deletes one of the user's own messages. */
export function useDeleteMessageMutation() {
  const queryClient = useService('$queryClient')
  const sends = useMessageSendState()

  return usePrivateMutation<{ conversationId: string; messageId: string }>({
    async request(api, { conversationId, messageId }) {
      refuseProvisionalId(conversationId)
      await api.deleteMessage(messageId)
    },
    optimistic(uid, { conversationId, messageId }) {
      const ids = new Set([messageId])
      const forgotten = sends.forgetMessages(conversationId, ids, { confirmed: false })
      const [history] = cachedHistories(queryClient, uid, conversationId)
      if (!history) return { succeed: () => {}, fail: () => sends.restoreMessages(forgotten) }
      const { history: rest, removed } = removeMessages(history, ids)
      /** The server may have deleted it without a response, or with a replaced turn. */
      const isGone = () => deletedRecordsOf(queryClient).messages.has(messageId)
      const deletion = optimisticChange(queryClient, {
        ...historyChange(uid, conversationId, (current) => removeMessages(current, ids).history),
        revert: (current) => (isGone() ? current : restoreMessages(current, removed)),
      })
      const last = flattenMessagePages(rest).at(-1)
      const [deleted] = removed
      const restoreLast =
        deleted &&
        replaceLastMessage(
          queryClient,
          uid,
          conversationId,
          summaryOf(deleted.message),
          last && summaryOf(last),
        )
      return {
        succeed: deletion.succeed,
        fail() {
          deletion.fail()
          sends.restoreMessages(forgotten)
          if (!isGone()) restoreLast?.()
        },
      }
    },
    async succeed(uid, _, { conversationId, messageId }) {
      const messageIds = new Set([messageId])
      deletedRecordsOf(queryClient).messages.add(messageId)
      sends.forgetMessages(conversationId, messageIds)
      removeMessagesAndPersist(queryClient, uid, { conversationId, messageIds })
      const services = { api: useService('$api'), queryClient }
      await refreshAfterMessageDeletion(services, uid, conversationId)
    },
  })
}

/** Takes the conversation id. The answer keeps what was streamed so far. */
export function useStopStreamMutation() {
  return usePrivateMutation<string>({
    async request(api, conversationId) {
      refuseProvisionalId(conversationId)
      await api.stopStream(conversationId)
    },
  })
}

/** Resolves to the exported file. */
export function useMessageExportMutation() {
  return usePrivateMutation<{ conversationId: string; messageId: string; format: ExportFormat }, Blob>({
    request: (api, { conversationId, messageId, format }) =>
      api.downloadMessageExport(conversationId, messageId, { format }),
  })
}
