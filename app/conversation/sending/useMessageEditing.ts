import { useEventListener, whenever } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, type Ref, shallowRef, watch } from 'vue'
import type { ComposerAttachment } from '@/composer/attachments/ComposerAttachment'
import type { ComposerSubmission, SubmittedAttachment } from '@/composer/ComposerSubmission'
import { joinDocuments } from '@/composer/editor/joinDocuments'
import { readContent } from '@/composer/editor/readContent'
import { translate } from '@/foundation/i18n/i18n'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { registerUnsentSource, returnUnsentMessages } from '@/server-state/cache/userScopedState'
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
      takeBack: (submission: ComposerSubmission) => unknown
    } | null>
  >
}

/** A sent question stands in the composer to be changed; the draft waits untouched until that ends. */
export function useMessageEditing({ actions, messages, liveDraft, composer }: EditingOptions) {
  const { editingMessageId, editTarget, cancelEditMessage } = actions
  const { uid } = useAuthState()
  const { toast } = useHapticToast()
  const { setEditModel } = useSelectedModel()
  const editDocument = shallowRef<DraftDocument | null>(null)
  const text = shallowRef('')
  const isChanged = () => !!editDocument.value && readContent(editDocument.value).text !== text.value
  /** Where the question that is being edited stands. */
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

  /** Whoever looks elsewhere finds what they have written as that conversation's draft. */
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

  // The question was edited in another window, or went with an earlier one: what was written stays as a draft.
  whenever(
    () =>
      editingMessageId.value !== null &&
      // Without any, the person has signed out.
      messages.value.length > 0 &&
      !messages.value.some(({ id }) => id === editingMessageId.value),
    () => {
      const correction = isChanged() ? editDocument.value : null
      cancelEditMessage()
      if (correction) liveDraft.value = joinDocuments(liveDraft.value, correction)
      toast.error(translate('api.MESSAGE_NOT_FOUND'))
    },
  )

  /** What brings the new text back if the edit fails: into the composer, or into the draft of a conversation left since. */
  function returnOnFailure(submission: ComposerSubmission) {
    const [writer, workspaceId, conversationId] = [
      uid.value,
      actions.workspaceId.value,
      actions.conversationId.value,
    ]
    return async () => {
      // A failure can be quicker than the end of editing.
      await nextTick()
      if (composer.value && actions.conversationId.value === conversationId) {
        if (editingMessageId.value) liveDraft.value = joinDocuments(liveDraft.value, submission.json)
        else composer.value.takeBack(submission)
      } else if (workspaceId && uid.value === writer) {
        const { text: content, mentions, attachments } = submission
        const mention = mentions[0]
        returnUnsentMessages(writer, [{ workspaceId, conversationId, content, mention, attachments }])
      }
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
    /** False when the question can't be sent as it is. */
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
