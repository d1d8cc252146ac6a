import { computed } from 'vue'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'

const stored = createPersistedSelection('new-chat-brains')

/** The Brain chosen for the next new conversation, by workspace. */
export const newChatBrains = computed<Record<string, string>>(() => JSON.parse(stored.value ?? '{}'))

export function chooseBrainForNewChat(workspaceId: string | null, brainId: string | null) {
  if (!workspaceId) return
  const { [workspaceId]: _, ...others } = newChatBrains.value
  stored.value = JSON.stringify(brainId ? { ...others, [workspaceId]: brainId } : others)
}
