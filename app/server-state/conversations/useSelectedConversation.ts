import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'

const useSelection = createPersistedSelection({ name: 'conversation', persist: false })

/** The conversation open in the chat page: canonical, provisional, or null for a new chat. */
export function useSelectedConversation() {
  const { selectedId, setSelectedId } = useSelection()
  return { selectedConversationId: selectedId, setSelectedConversationId: setSelectedId }
}
