import type { ConversationStatusEvent } from '@api/events'

interface AnswerWatch {
  modelName: string
  /** The question that is being answered. */
  parentMessageId?: string
  isSeen: boolean
}

/** Tracks running answers to decide whether to notify when they finish. */
export function createAnswerWatches() {
  const watches = new Map<string, AnswerWatch>()

  return {
    answering({ conversationId, parentMessageId, askedModel }: ConversationStatusEvent) {
      const previous = watches.get(conversationId)
      const isNewTurn = Boolean(
        parentMessageId && previous?.parentMessageId && parentMessageId !== previous.parentMessageId,
      )
      watches.set(conversationId, {
        modelName: askedModel ?? (isNewTurn ? '' : (previous?.modelName ?? '')),
        parentMessageId: parentMessageId ?? previous?.parentMessageId,
        isSeen: !isNewTurn && (previous?.isSeen ?? false),
      })
    },

    /** The conversation was on screen when the answer ended. */
    seen(conversationId: string) {
      watches.set(conversationId, { modelName: '', ...watches.get(conversationId), isSeen: true })
    },

    /** Undefined if this client didn't see the answer start. */
    finished({ conversationId, askedModel }: ConversationStatusEvent) {
      const watch = watches.get(conversationId)
      watches.delete(conversationId)
      return watch && { isSeen: watch.isSeen, modelName: askedModel || watch.modelName || undefined }
    },

    clear: () => watches.clear(),
  }
}
