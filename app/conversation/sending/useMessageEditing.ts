import { computed, nextTick, type Ref, shallowRef, watch } from 'vue'
import type { ComposerAttachment } from '@/composer/attachments/ComposerAttachment'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import type { MessageActions } from '../actions/messageActions'
import { type DraftDocument, draftOf } from '../drafts/composerDrafts'

interface EditingOptions {
  actions: MessageActions
  liveDraft: Ref<DraftDocument | null>
  composer: Readonly<
    Ref<{
      focus: (at: 'end') => void
      editAttachments: (files: readonly ComposerAttachment[] | null) => void
    } | null>
  >
}

/** A sent question stands in the composer to be changed; the draft waits untouched until that ends. */
export function useMessageEditing({ actions, liveDraft, composer }: EditingOptions) {
  const { editingMessageId, editTarget, cancelEditMessage } = actions
  const { setEditModel } = useSelectedModel()
  const editDocument = shallowRef<DraftDocument | null>(null)
  const text = shallowRef('')

  watch(editingMessageId, async (messageId) => {
    const target = messageId && editTarget(messageId)
    text.value = target ? target.content : ''
    editDocument.value = target ? draftOf(target.content) : null
    setEditModel(target ? target.askFrom : null)
    composer.value?.editAttachments(target ? target.attachments : null)
    if (!target) return
    await nextTick()
    composer.value?.focus('end')
  })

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
    /** False when the question can't be sent as it is. */
    submit({ text: content, attachmentIds, mentions }: ComposerSubmission, accept: () => void) {
      const messageId = editingMessageId.value
      if (!messageId || !actions.submitEditMessage(messageId, { content, attachmentIds, mentions }))
        return false
      accept()
      void nextTick(cancelEditMessage)
      return true
    },
  }
}
