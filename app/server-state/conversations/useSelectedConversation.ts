import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'

const useSelection = createPersistedSelection({ name: 'conversation', persist: false })

/** The conversation on the open page: canonical, provisional, or null in a new one and on other pages. */
export function useSelectedConversation() {
  const { selectedId, setSelectedId } = useSelection()
  return { selectedConversationId: selectedId, setSelectedConversationId: setSelectedId }
}
