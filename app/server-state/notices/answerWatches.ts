import type { ConversationStatusEvent } from '@api/events'

interface AnswerWatch {
  modelName: string
  /** The question that is being answered. */
  parentMessageId?: string
  /** The person was looking as the answer ended. */
  isSeen: boolean
}

/** Remembers of running answers what decides whether their end is worth a notice. */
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

    /** Nothing when the answer began before this client knew of it. */
    finished({ conversationId, askedModel }: ConversationStatusEvent) {
      const watch = watches.get(conversationId)
      watches.delete(conversationId)
      return watch && { isSeen: watch.isSeen, modelName: askedModel || watch.modelName || undefined }
    },

    clear: () => watches.clear(),
  }
}
