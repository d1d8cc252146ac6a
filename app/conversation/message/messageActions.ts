import type { ExportFormat } from '@api/operations/conversations'
import { type InjectionKey, inject, provide, type Ref } from 'vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import type { SelectableModel } from '@/models/selection/useSelectedModel'
import type { EditTarget, RegenerateTarget } from '../actions/turnTargets'

/** Actions for the messages of the open conversation. Not provided in read-only transcripts. */
export interface MessageActions {
  conversationId: Readonly<Ref<string | null>>
  workspaceId: Readonly<Ref<string | null>>

  // The message on which each action is running.
  exportingMessageId: Readonly<Ref<string | null>>
  downloadingMessageId: Readonly<Ref<string | null>>
  branchingMessageId: Readonly<Ref<string | null>>
  /** The question or answer that is being regenerated. */
  regeneratingMessageId: Readonly<Ref<string | null>>
  deletingMessageId: Readonly<Ref<string | null>>

  /** The question being edited in the composer. */
  editingMessageId: Readonly<Ref<string | null>>
  editTarget: (messageId: string) => EditTarget | null
  lastEditableMessageId: () => string | null
  beginEditMessage: (messageId: string) => void
  cancelEditMessage: () => void
  /**
   * Returns true if the edit is being sent, false if it needs a confirmation first. `onFailure` is
   * called after a failed request.
   */
  submitEditMessage: (messageId: string, edited: ComposerSubmission, onFailure?: () => void) => boolean

  regenerateTarget: (answerId: string) => (RegenerateTarget & { allowedModelIds: readonly string[] }) | null
  regenerateMessage: (answerId: string, model: SelectableModel) => void
  /** Numbers of later messages that would be deleted, while a confirmation is open. Else 0. */
  replacedMessages: Readonly<Ref<{ count: number; byOthers: number }>>
  settleReplacement: (isConfirmed: boolean) => void
  branchMessage: (answerId: string) => void
  exportMessage: (messageId: string, format: ExportFormat) => void
  downloadAttachments: (messageId: string) => void

  canDeleteComment: (messageId: string) => boolean
  /**
   * Returns true if the deletion has started. Pass the comment's conversation, since another one may be
   * open after the row's exit animation.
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
