import { computed } from 'vue'
import { draftPreview } from './draftContent'
import { windows } from './thisWindow'
import { useUnsentTexts } from './unsentStore'
import { textAt, type UnsentText } from './unsentText'

/** What waits to be sent in each conversation, for the sidebar. */
export function useUnsentPreviews() {
  const { all } = useUnsentTexts()
  const drafts = computed(() =>
    byConversation(
      all.value.map(({ place }) => textAt(all.value, { ...place, messageId: undefined }, windows.value)),
    ),
  )
  const queued = computed(() => byConversation(all.value.filter((text) => text.queued)))
  return {
    draftIn: (conversationId: string) => drafts.value.get(conversationId),
    /** The first of its queue. */
    queuedIn: (conversationId: string) => queued.value.get(conversationId),
  }
}

/** Of several texts in a conversation, the last one counts, which is the oldest. */
const byConversation = (texts: readonly (UnsentText | undefined)[]) =>
  new Map(texts.flatMap((text) => (text?.json ? [[text.place.conversationId, draftPreview(text.json)]] : [])))
