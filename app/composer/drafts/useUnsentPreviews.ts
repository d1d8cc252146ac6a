import { computed } from 'vue'
import { draftPreview } from './draftContent'
import { windowId } from './thisWindow'
import { useUnsentTexts } from './unsentStore'
import { textAt, type UnsentText } from './unsentText'

/** What waits to be sent in each conversation, for the sidebar. */
export function useUnsentPreviews() {
  const { all } = useUnsentTexts()
  const previews = computed(() => {
    const drafts = all.value.map(({ place }) =>
      textAt(all.value, { ...place, messageId: undefined }, windowId),
    )
    return {
      drafts: byConversation(drafts),
      queued: byConversation(all.value.filter(({ queued }) => queued)),
    }
  })
  return {
    draftIn: (conversationId: string) => previews.value.drafts.get(conversationId),
    /** The first of its queue. */
    queuedIn: (conversationId: string) => previews.value.queued.get(conversationId),
  }
}

/** Of several, the last counts, which is the oldest. */
const byConversation = (texts: readonly (UnsentText | undefined)[]) =>
  new Map(
    texts.flatMap((text) =>
      text?.json ? [[text.place.conversationId, draftPreview(text.json)] as const] : [],
    ),
  )
