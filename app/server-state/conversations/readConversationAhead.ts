import { until } from '@vueuse/core'
import { effectScope } from 'vue'
import type { Router } from 'vue-router'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { toCanonicalConversationId } from './conversationIds'
import { useConversationQuery } from './conversationQueries'

/** Requests the chat in the address while its page still loads, since the messages wait for its record. */
export function readConversationAhead(router: Router) {
  const { name, params } = router.resolve(router.options.history.location)
  const id = name === CONVERSATION_ROUTES.chat ? toCanonicalConversationId(params.id) : null
  if (!id) return
  const scope = effectScope(true)
  scope.run(() => {
    const { isFetched } = useConversationQuery(id)
    void until(isFetched)
      .toBe(true)
      .then(() => scope.stop())
  })
}
