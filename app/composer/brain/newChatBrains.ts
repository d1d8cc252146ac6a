import { computed } from 'vue'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'

const useStored = createPersistedSelection({ name: 'new-chat-brains' })
const { selectedId: stored, setSelectedId: store } = useStored()

/** The Brain chosen for the next new conversation, by workspace. */
export const newChatBrains = computed<Record<string, string>>(() => JSON.parse(stored.value ?? '{}'))

export function chooseBrainForNewChat(workspaceId: string | null, brainId: string | null) {
  if (!workspaceId) return
  const { [workspaceId]: _, ...others } = newChatBrains.value
  store(JSON.stringify(brainId ? { ...others, [workspaceId]: brainId } : others))
}
