import { type MaybeRefOrGetter, onScopeDispose, toValue, watch } from 'vue'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useRealtime } from '@/server-state/realtime/useRealtime'

/** Tells the realtime client which conversation is on screen. */
export function useActiveConversationReport(
  id: MaybeRefOrGetter<string | null>,
  options?: { room?: boolean },
) {
  const { setActiveConversation } = useRealtime()
  watch(
    () => toCanonicalConversationId(toValue(id)),
    (conversationId) => setActiveConversation(conversationId, options),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => setActiveConversation(null, options))
}
