import { until } from '@vueuse/core'
import { computed, nextTick, type Ref, shallowRef, watch } from 'vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { draftOf } from '@/composer/drafts/draftContent'
import { windows } from '@/composer/drafts/thisWindow'
import { useUnsentTexts } from '@/composer/drafts/unsentStore'
import type { UnsentText } from '@/composer/drafts/unsentText'
import type { LiveDraft } from '@/composer/drafts/useLiveDraft'
import { readContent } from '@/composer/editor/readContent'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { isCopyOf } from '@/server-state/sending/isCopyOf'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { MessageActions } from '../message/messageActions'
import type { ShownConversation } from '../page/useShownConversation'

interface EditingOptions {
  actions: MessageActions
  messages: Readonly<Ref<readonly ChatMessage[]>>
  history: Pick<ShownConversation['history'], 'data' | 'hasNextPage'>
  draft: LiveDraft
  composer: Readonly<Ref<{ focus: (at: 'end') => void } | null>>
}

/** A replaced question disappears a moment before the new one comes. */
const REPLACEMENT_PATIENCE_MS = 2_000

/** Edits a sent question in the composer. The correction waits with its question until it has arrived. */
export function useMessageEditing(options: EditingOptions) {
  const { actions, messages, history, draft, composer } = options
  const { conversationId, editingMessageId, editTarget, beginEditMessage, cancelEditMessage } = actions
  const unsent = useUnsentTexts()
  const { toast } = useHapticToast()
  const haptics = useHaptics()
  const { currentModel, setEditModel } = useSelectedModel()
  const text = shallowRef('')
  const find = (messageId: string | undefined) => messages.value.find(({ id }) => id === messageId)

  watch(editingMessageId, async (messageId) => {
    const target = messageId && editTarget(messageId)
    text.value = target ? target.content : ''
    setEditModel(target ? target.askFrom : null)
    if (!target) return draft.closeCorrection()
    draft.openCorrection(messageId, {
      json: draftOf(target.content),
      files: target.attachments.map(({ status: _, ...file }) => file),
      questionTime: find(messageId)?.createdAt,
    })
    await nextTick()
    composer.value?.focus('end')
  })

  // Another text has taken the composer.
  watch(draft.correctedMessageId, (messageId) => {
    if (editingMessageId.value !== messageId) cancelEditMessage()
  })

  const isLoaded = computed(() => conversationId.value !== null && history.data.value !== undefined)
  // A conversation opens with the correction that was left last.
  watch(
    [conversationId, isLoaded, windows],
    () => {
      const last = draft.corrections.value.find(({ place }) => find(place.messageId))?.place.messageId
      const isFree = !editingMessageId.value && draft.isUntouched()
      if (isLoaded.value && last && isFree) beginEditMessage(last)
    },
    // Once the composer has opened the new place's text.
    { immediate: true, flush: 'post' },
  )

  /** Corrections whose question has been replaced or deleted. */
  const orphans = computed(() =>
    draft.corrections.value.filter(
      ({ place, questionTime = '' }) =>
        isLoaded.value &&
        !find(place.messageId) &&
        (!history.hasNextPage.value || messages.value.some(({ createdAt }) => createdAt <= questionTime)),
    ),
  )
  watch(
    orphans,
    (all, before = []) => {
      const isNew = ({ id }: UnsentText) => !before.some((other) => other.id === id)
      for (const correction of all.filter(isNew)) void settle(correction)
    },
    { immediate: true },
  )

  /** The question has either been replaced by its correction, or was taken away. */
  async function settle({ id, place }: UnsentText) {
    const here = conversationId.value
    const isIt = (text: UnsentText) => text.id === id
    const current = () => orphans.value.find(isIt)
    const hasArrived = () => {
      const { json = null, questionTime: after = null } = current() ?? {}
      const sent = { uid: place.uid, content: readContent(json).text, after }
      return messages.value.some((message) => isCopyOf(sent, message))
    }
    // The response brings the new question, if this window has sent it.
    await until(actions.regeneratingMessageId).toBe(null)
    const isKnown = () => hasArrived() || conversationId.value !== here
    await until(isKnown).toBe(true, { timeout: REPLACEMENT_PATIENCE_MS })
    if (conversationId.value !== here || !current()) return
    if (hasArrived()) {
      unsent.remove(isIt)
    } else {
      unsent.lose(isIt)
      toast.error(translate('api.MESSAGE_NOT_FOUND'))
    }
    if (editingMessageId.value === place.messageId) cancelEditMessage()
  }

  return {
    /** The question's text while it is edited. */
    text,
    /** Returns false if the question is invalid. */
    submit(submission: ComposerSubmission) {
      const [messageId, here] = [editingMessageId.value, conversationId.value]
      if (!messageId) return false
      const { name } = currentModel.value
      async function editAgain() {
        // A request may fail before editing has ended.
        await nextTick()
        if (!messageId || conversationId.value !== here || !draft.isUntouched()) return
        beginEditMessage(messageId)
        await nextTick()
        if (editingMessageId.value === messageId) setEditModel(name)
      }
      const isSent = actions.submitEditMessage(messageId, submission, editAgain)
      if (isSent) haptics.send()
      return isSent
    },
    cancel() {
      draft.closeCorrection({ isDeleted: true })
      cancelEditMessage()
    },
  }
}
