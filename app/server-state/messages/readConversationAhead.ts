import { until } from '@vueuse/core'
import { effectScope } from 'vue'
import type { Router } from 'vue-router'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { toCanonicalConversationId } from '../conversations/conversationIds'
import { useConversationQuery } from '../conversations/conversationQueries'
import { useWorkspaceQuery } from '../workspaces/workspaceQueries'
import { useMessageHistoryQuery } from './useMessageHistoryQuery'

/** Reads the chat in the address while its page still loads. Resolves once its messages are there. */
export async function readConversationAhead(router: Router) {
  const { name, params } = router.resolve(router.options.history.location)
  const id = name === CONVERSATION_ROUTES.chat ? toCanonicalConversationId(params.id) : null
  if (!id) return
  const scope = effectScope(true)
  await scope.run(() => {
    const { data: detail, isError } = useConversationQuery(id)
    const workspaceId = () => detail.value?.workspaceId
    const { isFetched: areMessagesRead } = useMessageHistoryQuery(workspaceId, id, () => detail.value?.status)
    // The page's header depends on it.
    const { isFetched: isWorkspaceRead } = useWorkspaceQuery(workspaceId)
    const hasNoMessages = () => isError.value || (detail.value && !workspaceId())
    return until(() => (areMessagesRead.value && isWorkspaceRead.value) || hasNoMessages()).toBeTruthy()
  })
  scope.stop()
}
