import { computed, type Ref, reactive } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { flattenConversationPages } from '@/server-state/conversations/conversationPages'
import type { useSidebarConversationsQuery } from '@/server-state/conversations/conversationQueries'
import { withProvisionalRows } from '@/server-state/conversations/provisionalRows'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'

/** A list's conversations, including provisional ones. */
export function useListedConversations(
  query: ReturnType<typeof useSidebarConversationsQuery>,
  parentId: Readonly<Ref<string | null>>,
  workspaceId: Readonly<Ref<string | null>> = useCurrentWorkspace().currentWorkspaceId,
) {
  const { operations, titleOverrides } = useMessageSendOperations()

  const conversations = computed(() =>
    withProvisionalRows(flattenConversationPages(query.data.value), operations.value, {
      workspaceId: workspaceId.value ?? '',
      parentId: parentId.value ?? '',
      titleOverrides,
      placeholderTitles: ['New conversation', translate('new-conversation')],
    }),
  )
  const { error, isRefetching, hasNextPage, isFetchingNextPage } = query
  // A query paused offline is shown as failed.
  const isPending = computed(() => query.isPending.value && !query.isPaused.value)
  const isError = computed(() => query.isError.value || query.isPaused.value)
  return {
    conversations,
    state: reactive({ isPending, isError, error, isRefetching, hasNextPage, isFetchingNextPage }),
  }
}
