import { shallowReactive } from 'vue'

/** The Brain chosen for the next new conversation, by workspace. */
export const newChatBrains = shallowReactive(new Map<string | null, string>())

export function chooseBrainForNewChat(workspaceId: string, brainId: string | null) {
  if (brainId) newChatBrains.set(workspaceId, brainId)
  else newChatBrains.delete(workspaceId)
}
