import { useEventListener, whenever } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, type Ref, shallowRef, watch } from 'vue'
import type { ComposerAttachment } from '@/composer/attachments/ComposerAttachment'
import type { ComposerSubmission, SubmittedAttachment } from '@/composer/ComposerSubmission'
import { joinDocuments } from '@/composer/editor/joinDocuments'
import { readContent } from '@/composer/editor/readContent'
import { translate } from '@/foundation/i18n/i18n'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { registerUnsentSource } from '@/server-state/cache/userScopedState'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { useAuthState } from '@/session/state/useAuthState'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { MessageActions } from '../actions/messageActions'
import { type DraftDocument, type DraftPlace, draftOf } from '../drafts/composerDrafts'
import { returnToDraft } from '../drafts/useComposerDrafts'

interface EditingOptions {
  actions: MessageActions
  messages: Readonly<Ref<readonly ChatMessage[]>>
  liveDraft: Ref<DraftDocument | null>
  composer: Readonly<
    Ref<{
      focus: (at: 'end') => void
      editAttachments: (files: readonly ComposerAttachment[] | null) => void
      editedFiles: () => readonly SubmittedAttachment[]
    } | null>
  >
}

/** Edits a sent question in the composer. The draft is kept and restored afterwards. */
export function useMessageEditing({ actions, messages, liveDraft, composer }: EditingOptions) {
  const { editingMessageId, editTarget, cancelEditMessage } = actions
  const { uid } = useAuthState()
  const { toast } = useHapticToast()
  const { setEditModel } = useSelectedModel()
  const editDocument = shallowRef<DraftDocument | null>(null)
  const text = shallowRef('')
  const isChanged = () => !!editDocument.value && readContent(editDocument.value).text !== text.value
  /** The place of the question being edited. */
  let place: DraftPlace | null = null

  watch(editingMessageId, async (messageId) => {
    if (place && place.key !== actions.conversationId.value) keepCorrection()
    const target = messageId && editTarget(messageId)
    text.value = target ? target.content : ''
    editDocument.value = target ? draftOf(target.content) : null
    setEditModel(target ? target.askFrom : null)
    composer.value?.editAttachments(target ? target.attachments : null)
    const [workspaceId, key] = [actions.workspaceId.value, actions.conversationId.value]
    place = target && workspaceId && key ? { uid: uid.value, workspaceId, key } : null
    if (!target) return
    await nextTick()
    composer.value?.focus('end')
  })

  /** Saves the edited text as the conversation's draft when another one is opened. */
  function keepCorrection() {
    if (place && isChanged())
      returnToDraft(place, { json: editDocument.value, files: composer.value?.editedFiles() ?? [] })
    place = null
  }
  useEventListener(window, 'pagehide', () => {
    keepCorrection()
    cancelEditMessage()
  })
  onScopeDispose(keepCorrection)
  onScopeDispose(
    registerUnsentSource(() => {
      if (!place || !isChanged()) return []
      const { workspaceId, key: conversationId } = place
      const { text: content, mentions } = readContent(editDocument.value)
      const attachments = composer.value?.editedFiles()
      return [{ workspaceId, conversationId, content, mention: mentions[0], attachments }]
    }),
  )

  // Saves the text as a draft if the question was replaced or deleted elsewhere.
  whenever(
    () =>
      editingMessageId.value !== null &&
      // No messages: the user has signed out.
      messages.value.length > 0 &&
      !messages.value.some(({ id }) => id === editingMessageId.value),
    () => {
      const correction = isChanged() ? editDocument.value : null
      cancelEditMessage()
      if (correction) liveDraft.value = joinDocuments(liveDraft.value, correction)
      toast.error(translate('api.MESSAGE_NOT_FOUND'))
    },
  )

  /** Returns a function that restores the text as the conversation's draft after a failed request. */
  function returnOnFailure({ text: content, json, attachments: files, attachmentIds }: ComposerSubmission) {
    const [writer, workspaceId, key] = [uid.value, actions.workspaceId.value, actions.conversationId.value]
    const sentAt = new Date().toISOString()
    return async () => {
      // A request may fail before editing has ended.
      await nextTick()
      if (!workspaceId || !key) return
      const unsent = [{ content, attachmentIds, sentAt }]
      returnToDraft({ uid: writer, workspaceId, key }, { json, files, unsent })
      if (actions.conversationId.value === key) composer.value?.focus('end')
    }
  }

  return {
    /** The question's text while it is edited. */
    text,
    document: computed({
      get: () => (editingMessageId.value ? editDocument.value : liveDraft.value),
      set(document) {
        if (editingMessageId.value) editDocument.value = document
        else liveDraft.value = document
      },
    }),
    /** Returns false if the question is invalid. */
    submit(submission: ComposerSubmission, accept: () => void) {
      const { text: content, attachmentIds, mentions } = submission
      const messageId = editingMessageId.value
      const edited = { content, attachmentIds, mentions }
      if (!messageId || !actions.submitEditMessage(messageId, edited, returnOnFailure(submission)))
        return false
      accept()
      return true
    },
  }
}
