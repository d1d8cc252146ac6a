import type { ConversationStatus, Message } from '@api/records'
import { computed, watch } from 'vue'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { isProvisionalConversationId, resolveAdoptedConversationId } from '../conversations/conversationIds'
import { isStatusKnown } from '../conversations/conversationWriters'
import type { ChatMessage } from '../messages/chatMessage'
import { useConversationStreamRuntime } from '../stream/useConversationStreamRuntime'
import { assembleTranscriptMessages } from './assembleTranscript'
import { type ComposerStatus, composerStatusFor } from './composerStatus'
import { newestKnown } from './isCopyOf'
import { runSendAttempt } from './runSendAttempt'
import type { SendOperation } from './sendLifecycle'
import type { OutgoingMessage } from './sendSnapshot'
import type { ConversationAdoption } from './sendState'
import { useMessageSendState } from './useMessageSendState'

export type { ComposerStatus, ConversationAdoption, SendOperation }

/** Sends, retries and deletes messages, and assembles the transcript. */
export function useMessageSendOperations() {
  const sends = useMessageSendState()
  const streams = useConversationStreamRuntime()
  const { uid } = useAuthState()
  const haptics = useHaptics()
  const services = {
    api: useService('$api'),
    queryClient: useService('$queryClient'),
    sends,
  }

  watch(
    uid,
    () => {
      sends.setOwner(uid.value || null)
      streams.setOwner(uid.value || null)
    },
    { immediate: true, flush: 'sync' },
  )

  const operations = computed<SendOperation[]>(() => {
    void sends.revision.value
    return sends.lifecycle.list()
  })

  const conversationAdoptions = computed<ConversationAdoption[]>(() =>
    operations.value.flatMap(({ conversationId, canonicalConversationId, snapshot }) =>
      snapshot.conversationId || !canonicalConversationId
        ? []
        : {
            provisionalConversationId: conversationId,
            canonicalConversationId,
            workspaceId: snapshot.workspaceId,
          },
    ),
  )

  /** The message shows before the request is sent. */
  function send(message: OutgoingMessage): SendOperation {
    const after = newestKnown(services.queryClient, uid.value, message)
    const operation = sends.lifecycle.begin({ ...message, after })
    void runSendAttempt(services, operation)
    return operation
  }

  function resend(operation: SendOperation | undefined) {
    if (!operation) return
    haptics.send()
    void runSendAttempt(services, operation)
  }

  /** The question is acknowledged, but no status event about its answer has arrived. */
  function isAwaitingAnswer({ localMessageId, snapshot }: SendOperation): boolean {
    if (!snapshot.askFrom || !sends.requestsUnderWay.has(localMessageId)) return false
    const question = [...sends.acknowledgedMessages.values()].find(
      (record) => record.localMessageId === localMessageId,
    )
    return !question || !isStatusKnown(uid.value, question.conversationId, question.id)
  }

  return {
    operations,
    titleOverrides: sends.titleOverrides as ReadonlyMap<string, string>,
    conversationAdoptions,
    send,
    /** Changes what a retry sends. */
    amend: sends.lifecycle.amend,
    retry: (localMessageId: string) => resend(sends.lifecycle.requestRetry(localMessageId)),
    confirmRetry: (localMessageId: string) => resend(sends.lifecycle.confirmRetry(localMessageId)),
    cancelRetry: (localMessageId: string) => sends.lifecycle.cancelRetry(localMessageId),
    /** Deletes a message that hasn't arrived. */
    remove: sends.remove,
    isKnownProvisionalConversation: (conversationId: string) =>
      isProvisionalConversationId(conversationId) &&
      operations.value.some((operation) => operation.conversationId === conversationId),
    composerStatus(
      conversationId: string | null,
      status?: ConversationStatus | null,
      sent = operations.value,
    ): ComposerStatus {
      const composerStatus = composerStatusFor(sent, conversationId, status, isAwaitingAnswer)
      const isReplacing = [...sends.replacementsUnderWay.values()].some((id) => id === conversationId)
      return composerStatus === 'idle' && isReplacing ? 'busy' : composerStatus
    },
    /** Stored messages, messages being sent and live answers. */
    presentedMessages: (
      serverMessages: readonly Message[],
      conversationId: string | null,
      viewerUid: string,
    ): ChatMessage[] =>
      streams.present(
        assembleTranscriptMessages({
          serverMessages,
          operations: operations.value,
          acknowledged: sends.acknowledgedMessages,
          // The route may still hold the provisional id.
          conversationId: (conversationId && resolveAdoptedConversationId(conversationId)) ?? conversationId,
          viewerUid,
        }),
      ),
  }
}
