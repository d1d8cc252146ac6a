import type { Conversation } from '@api/records'
import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import type { ConversationSurface } from '@/foundation/navigation/conversationRoutes'
import { council } from './council'
import { research } from './research'

/** Where a conversation opens: chat, Council or Research. Null while its parent is unknown. */
export function useConversationSurface(conversation: MaybeRefOrGetter<Conversation | null | undefined>) {
  const isPersonal = computed(() => !!toValue(conversation) && !toValue(conversation)?.workspaceId)
  const { data: councilLab } = council.useLabQuery(isPersonal)
  const { data: researchLab } = research.useLabQuery(isPersonal)

  return computed<ConversationSurface | null>(() => {
    const record = toValue(conversation)
    if (!record) return null
    if (record.workspaceId) return 'chat'
    if (record.parentId === councilLab.value?.id) return 'council'
    return record.parentId === researchLab.value?.id ? 'research' : null
  })
}
