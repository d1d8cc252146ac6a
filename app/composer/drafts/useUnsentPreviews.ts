import { computed } from 'vue'
import { draftPreview } from './draftContent'
import { windows } from './thisWindow'
import { useUnsentTexts } from './unsentStore'
import { textAt, type UnsentText } from './unsentText'

/** What waits to be sent, for the sidebar and the questions that are being corrected. */
export function useUnsentPreviews() {
  const { all } = useUnsentTexts()
  const shownAt = ({ place }: UnsentText) => textAt(all.value, place, windows.value)
  // The newest of a conversation's draft and corrections, but the first of its queue.
  const drafts = computed(() => byConversation(all.value.map(shownAt).toReversed()))
  const queued = computed(() => byConversation(all.value.filter((text) => text.queued)))
  return {
    draftIn: (conversationId: string) => drafts.value.get(conversationId),
    queuedIn: (conversationId: string) => queued.value.get(conversationId),
    correctionOf(messageId: string) {
      const correction = all.value.find(({ place }) => place.messageId === messageId)
      const json = correction && shownAt(correction)?.json
      return json && draftPreview(json)
    },
  }
}

/** Of several texts in a conversation, the last one counts. */
const byConversation = (texts: readonly (UnsentText | undefined)[]) =>
  new Map(texts.flatMap((text) => (text?.json ? [[text.place.conversationId, draftPreview(text.json)]] : [])))
