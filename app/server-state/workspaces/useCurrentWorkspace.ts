import { createSharedComposable } from '@vueuse/core'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'
import { useWorkspaceListQuery } from './workspaceQueries'

const useSelectedWorkspace = createPersistedSelection({ name: 'workspace' })

/** Every row of the sidebar asks for the current workspace: one reader of the list serves them all. */
const useCurrentWorkspaceId = createSharedComposable(() => {
  const { selectedId } = useSelectedWorkspace()
  const { data: workspaces } = useWorkspaceListQuery()
  return computed(() => {
    const ids = workspaces.value?.map(({ id }) => id) ?? []
    return ids.find((id) => id === selectedId.value) ?? ids[0] ?? null
  })
})

/** The chosen workspace, as long as the person belongs to it; else the first one. */
export function useCurrentWorkspace() {
  const router = useRouter()
  const { selectedId: selectedWorkspaceId, setSelectedId } = useSelectedWorkspace()
  const currentWorkspaceId = useCurrentWorkspaceId()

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
