import { messageHistoryPage } from '@api/recordSchemas'
import type { ConversationStatus, MessageHistoryPage } from '@api/records'
import { type MaybeRefOrGetter, toValue } from 'vue'
import { type ReactiveFlag, type ReactiveId, usePrivatePages } from '../cache/usePrivateQuery'
import { toCanonicalConversationId } from '../conversations/conversationIds'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { reachesOldestMessage, renewNewestPage } from './historyPages'

const PAGE_SIZE = 30

/** A conversation's messages. Page 0 is the newest; `fetchNextPage` loads older ones. */
export function useMessageHistoryQuery(
  workspaceId: ReactiveId,
  conversationId: ReactiveId,
  conversationStatus: MaybeRefOrGetter<ConversationStatus | null | undefined>,
  enabled: ReactiveFlag = true,
) {
  const canonicalId = () => toCanonicalConversationId(toValue(conversationId))
  return usePrivatePages<MessageHistoryPage, string | null>({ of: canonicalId, enabled }, (uid, id) => {
    const workspace = toValue(workspaceId) ?? ''
    const isRunning = (toValue(conversationStatus) ?? 'IDLE') !== 'IDLE'
    return {
      queryKey: messageQueryKeys.history(uid, workspace, id),
      // Messages carry the names of members.
      follows: ['member'],
      read: (api, cursor, call) =>
        api.getMessages(workspace, id, { cursor: cursor ?? undefined, limit: PAGE_SIZE }, call),
      initialPageParam: null,
      getNextPageParam: ({ nextCursor }) => nextCursor,
      renew: renewNewestPage,
      reachesEndOf: reachesOldestMessage,
      enabled: workspace !== '',
      staleMinutes: isRunning ? 0 : 1,
      store: { in: 'message', as: messageHistoryPage },
    }
  })
}
