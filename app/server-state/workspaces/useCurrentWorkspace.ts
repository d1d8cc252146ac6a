import { createSharedComposable } from '@vueuse/core'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'
import { useWorkspaceListQuery } from './workspaceQueries'

const useSelectedWorkspace = createPersistedSelection({ name: 'workspace' })

/** Shared, since every sidebar row uses the current workspace. */
const useCurrentWorkspaceId = createSharedComposable(() => {
  const { selectedId } = useSelectedWorkspace()
  const { data: workspaces } = useWorkspaceListQuery()
  return computed(() => {
    const ids = workspaces.value?.map(({ id }) => id) ?? []
    return ids.find((id) => id === selectedId.value) ?? ids[0] ?? null
  })
})

/** The selected workspace, or the first one if that is no longer accessible. */
export function useCurrentWorkspace() {
  const router = useRouter()
  const { selectedId: selectedWorkspaceId, setSelectedId } = useSelectedWorkspace()
  const currentWorkspaceId = useCurrentWorkspaceId()

  /** `exitConversation`: opens a new chat, since the open one belongs to the previous workspace. */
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
