import { useMediaQuery } from '@vueuse/core'
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { useChatMessageIndexState } from '@/conversation/message-index/useChatMessageIndexState'
import { useService } from '@/foundation/runtime/services'
import { useWorkspaceBrains } from '@/server-state/brain/useWorkspaceBrains'
import {
  CONVERSATIONS_PER_PAGE,
  flattenConversationPages,
  hasUnloadedPages,
} from '@/server-state/conversations/conversationPages'
import { useSidebarConversationsQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useFoldersQuery } from '@/server-state/folders/folderQueries'
import { useMessageHistoryQuery } from '@/server-state/messages/useMessageHistoryQuery'
import { councilQueryKeys, researchQueryKeys } from '@/server-state/query-keys/laboratoryQueryKeys'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useOnboarding } from '../manager/useOnboarding'
import type { OnboardingSignals } from './journeys'

/**
 * What the signed-in user has done so far, from data that the page has loaded anyway. `fetchesLists`:
 * loads the lists on pages without a sidebar.
 */
export function useOnboardingSignals({ fetchesLists = false } = {}): { signals: OnboardingSignals } {
  const { typedChars, accountAgeDays, userRecord, lessonUid } = useOnboarding()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const conversations = useSidebarConversationsQuery(currentWorkspaceId, fetchesLists)
  const { data: history } = useMessageHistoryQuery(currentWorkspaceId, selectedConversationId, null, false)
  const { data: folders } = useFoldersQuery(currentWorkspaceId, fetchesLists)
  const { data: workspaces } = useWorkspaceListQuery(fetchesLists)
  const { brains, total: brainCount } = useWorkspaceBrains(fetchesLists)

  const signals = reactive({
    conversationsLoaded: computed(() => !conversations.isPending.value),
    conversationCount: computed(() => {
      const loaded = flattenConversationPages(conversations.data.value).length
      return hasUnloadedPages(conversations.data.value)
        ? Math.max(loaded, CONVERSATIONS_PER_PAGE + 1)
        : loaded
    }),
    hasAssistantAnswer: computed(
      () => !!history.value?.pages.some(({ messages }) => messages.some(({ role }) => role === 'ASSISTANT')),
    ),
    typedChars,
    brainCount,
    brainEntryCount: computed(() => brains.value.reduce((sum, { entryCount }) => sum + (entryCount ?? 0), 0)),
    folderCount: computed(() => folders.value?.length ?? 0),
    memberCount: computed(
      () => workspaces.value?.find(({ id }) => id === currentWorkspaceId.value)?.members?.length ?? 1,
    ),
    laboratoryVisited: useIsLaboratoryCached(() => lessonUid.value),
    isCompactViewport: useIsMobile(),
    isWideDesktop: useMediaQuery('(min-width: 80rem)'),
    indexEntryCount: useChatMessageIndexState().entryCount,
    accountAgeDays,
    acts: computed(() => userRecord.value?.acts ?? {}),
  })
  return { signals }
}

function useIsLaboratoryCached(uid: () => string) {
  const queryClient = useService('$queryClient')
  const laboratories = [councilQueryKeys, researchQueryKeys]
  const changes = ref(0)
  onScopeDispose(
    queryClient.getQueryCache().subscribe(({ query }) => {
      if (laboratories.some(({ all }) => all[0] === query.queryKey[0])) changes.value++
    }),
  )
  return computed(() => {
    void changes.value
    return laboratories.some(({ lab }) => queryClient.getQueryData(lab(uid())) !== undefined)
  })
}
