import type { ConversationStatus } from '@api/records'
import { isOfConversation } from './assembleTranscript'
import type { SendOperation } from './sendLifecycle'

/** `idle`: the next message may go. `streaming`: there is an answer to stop. */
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
      conversationId !== null &&
      isOfConversation(operation, conversationId) &&
      // A question that was given up may still have its request open.
      operation.status !== 'FAILED' &&
      (operation.status === 'PENDING' || isAwaitingAnswer(operation)),
  )
  return isSending ? 'busy' : 'idle'
}
