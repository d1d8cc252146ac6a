import type { ExportFormat } from '@api/operations/conversations'
import { type InjectionKey, inject, provide, type Ref } from 'vue'
import type { SelectableModel } from '@/models/selection/useSelectedModel'
import type { EditTarget, RegenerateTarget } from './turnTargets'

/**
 * What may be done with the messages of the open conversation.
 * Read-only transcripts provide none and show no actions.
 */
export interface MessageActions {
  conversationId: Readonly<Ref<string | null>>
  workspaceId: Readonly<Ref<string | null>>

  // The message on which each action runs; there is one at a time.
  exportingMessageId: Readonly<Ref<string | null>>
  downloadingMessageId: Readonly<Ref<string | null>>
  branchingMessageId: Readonly<Ref<string | null>>
  /** The question while it is sent anew, the answer while it is written anew. */
  regeneratingMessageId: Readonly<Ref<string | null>>
  deletingMessageId: Readonly<Ref<string | null>>

  /** The question that stands in the composer. */
  editingMessageId: Readonly<Ref<string | null>>
  editTarget: (messageId: string) => EditTarget | null
  lastEditableMessageId: () => string | null
  beginEditMessage: (messageId: string) => void
  cancelEditMessage: () => void
  /**
   * True when the edited question is on its way; if it must be confirmed first, that follows later.
   * `onFailure` is called when the old turn has come back.
   */
  submitEditMessage: (messageId: string, edited: EditedMessage, onFailure?: () => void) => boolean

  regenerateTarget: (answerId: string) => (RegenerateTarget & { allowedModelIds: readonly string[] }) | null
  regenerateMessage: (answerId: string, model: SelectableModel) => void
  /** How many later messages go with a turn that waits for the person's consent; 0 when none waits. */
  replacedLaterMessages: Readonly<Ref<number>>
  settleReplacement: (isConfirmed: boolean) => void
  branchMessage: (answerId: string) => void
  exportMessage: (messageId: string, format: ExportFormat) => void
  downloadAttachments: (messageId: string) => void

  canDeleteComment: (messageId: string) => boolean
  /**
   * True when the deletion has begun. A row deletes after its farewell, when another conversation
   * may be open already, so it names the one that the comment belongs to.
   */
  deleteComment: (messageId: string, conversationId?: string | null) => boolean
}

interface EditedMessage {
  content: string
  attachmentIds: readonly string[]
  mentions: readonly { id: string }[]
}

const MESSAGE_ACTIONS: InjectionKey<MessageActions> = Symbol('assistant-message-actions')

export function provideMessageActions(actions: MessageActions) {
  provide(MESSAGE_ACTIONS, actions)
}

export function injectMessageActions(): MessageActions | null {
  return inject(MESSAGE_ACTIONS, null)
}
