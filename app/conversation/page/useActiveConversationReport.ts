import { type MaybeRefOrGetter, onScopeDispose, toValue, watch } from 'vue'
import { toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useRealtime } from '@/server-state/realtime/useRealtime'

/** Reports the open conversation to the realtime client. */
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
