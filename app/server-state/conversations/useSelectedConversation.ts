import { createSelection } from '@/foundation/preferences/persistedSelection'

const selectedConversationId = createSelection()

/** The conversation on the open page: canonical, provisional, or null in a new one and on other pages. */
export function useSelectedConversation() {
  return {
    selectedConversationId,
    setSelectedConversationId(id: string | null) {
      selectedConversationId.value = id
    },
  }
}
