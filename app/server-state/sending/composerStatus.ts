import type { ConversationStatus } from '@api/records'
import { isSameConversation } from '../conversations/conversationIds'
import type { SendOperation } from './sendLifecycle'

/** `idle`: ready to send. `streaming`: an answer can be stopped. */
export type ComposerStatus = 'idle' | 'busy' | 'streaming'

export function composerStatusFor(
  operations: readonly SendOperation[],
  conversationId: string | null,
  conversationStatus: ConversationStatus | null | undefined,
  isAwaitingAnswer: (operation: SendOperation) => boolean = () => false,
): ComposerStatus {
  if (conversationStatus === 'STREAMING') return 'streaming'
  if (conversationStatus === 'BUSY') return 'busy'
  const isSending = operations.some(
    (operation) =>
      isSameConversation(operation.conversationId, conversationId) &&
      // A failed question may still have an open request.
      operation.status !== 'FAILED' &&
      (operation.status === 'PENDING' || isAwaitingAnswer(operation)),
  )
  return isSending ? 'busy' : 'idle'
}
