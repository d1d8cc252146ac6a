import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { createPersistedSelection } from '../shell/foundation/persistedSelection'
import { useWorkspaceListQuery } from './workspaceQueries'

const useSelectedWorkspace = createPersistedSelection({ name: 'workspace' })

/** The chosen workspace, as long as the person belongs to it; else the first one. */
export function useCurrentWorkspace() {
  const router = useRouter()
  const { selectedId: selectedWorkspaceId, setSelectedId } = useSelectedWorkspace()
  const { data: workspaces } = useWorkspaceListQuery()
  const currentWorkspaceId = computed(() => {
    const ids = workspaces.value?.map(({ id }) => id) ?? []
    return ids.find((id) => id === selectedWorkspaceId.value) ?? ids[0] ?? null
  })

  /** With `exitConversation` a new chat opens, since the open one belongs to the workspace before. */
  function setSelectedWorkspaceId(id: string | null, { exitConversation = false } = {}) {
    setSelectedId(id)
    if (exitConversation) void router.push('/chat')
  }

  return { selectedWorkspaceId, currentWorkspaceId, setSelectedWorkspaceId }
}

export function clearSelectedWorkspaceIf(workspaceId: string) {
  const { selectedId, setSelectedId } = useSelectedWorkspace()
  if (selectedId.value === workspaceId) setSelectedId(null)
}
