import { type InjectionKey, inject, provide, type Ref } from 'vue'

/**
 * What may be done with the messages of the open conversation.
 * Read-only transcripts provide none and show no actions.
 */
export interface MessageActions {
  conversationId: Ref<string | null>
  editingMessageId: Ref<string | null>
  deletingMessageId: Ref<string | null>
  editTarget: (messageId: string) => object | null
  beginEditMessage: (messageId: string) => void
  canDeleteComment: (messageId: string) => boolean
  /**
   * True when the deletion has begun. A row deletes after its farewell, when another conversation
   * may be open already, so it names the one that the comment belongs to.
   */
  deleteComment: (messageId: string, conversationId?: string | null) => boolean
}

const MESSAGE_ACTIONS: InjectionKey<MessageActions> = Symbol('assistant-message-actions')

export function provideMessageActions(actions: MessageActions) {
  provide(MESSAGE_ACTIONS, actions)
}

export function injectMessageActions(): MessageActions | null {
  return inject(MESSAGE_ACTIONS, null)
}
