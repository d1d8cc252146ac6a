import { computed } from 'vue'
import { createPersistedSelection } from '../shell/foundation/persistedSelection'
import { useWorkspaceListQuery } from './workspaceQueries'

const useSelectedWorkspace = createPersistedSelection({ name: 'workspace' })

/** The chosen workspace, as long as the person belongs to it; else the first one. */
export function useCurrentWorkspace() {
  const { selectedId, setSelectedId } = useSelectedWorkspace()
  const { data: workspaces } = useWorkspaceListQuery()
  const currentWorkspaceId = computed(() => {
    const ids = workspaces.value?.map(({ id }) => id) ?? []
    return ids.find((id) => id === selectedId.value) ?? ids[0] ?? null
  })
  return { selectedWorkspaceId: selectedId, currentWorkspaceId, setSelectedWorkspaceId: setSelectedId }
}

export function clearSelectedWorkspaceIf(workspaceId: string) {
  const { selectedId, setSelectedId } = useSelectedWorkspace()
  if (selectedId.value === workspaceId) setSelectedId(null)
}
