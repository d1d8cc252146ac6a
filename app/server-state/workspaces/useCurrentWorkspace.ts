import { createSharedComposable } from '@vueuse/core'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'
import { useWorkspaceListQuery } from './workspaceQueries'

const selectedWorkspaceId = createPersistedSelection('workspace')

/** Shared, since every sidebar row uses the current workspace. */
const useCurrentWorkspaceId = createSharedComposable(() => {
  const { data: workspaces } = useWorkspaceListQuery()
  return computed(() => {
    const ids = workspaces.value?.map(({ id }) => id) ?? []
    return ids.find((id) => id === selectedWorkspaceId.value) ?? ids[0] ?? null
  })
})

/** The selected workspace, or the first one if that is no longer accessible. */
export function useCurrentWorkspace() {
  const router = useRouter()
  const currentWorkspaceId = useCurrentWorkspaceId()

  /** `exitConversation`: opens a new chat, since the open one belongs to the previous workspace. */
  function setSelectedWorkspaceId(id: string | null, { exitConversation = false } = {}) {
    selectedWorkspaceId.value = id
    if (exitConversation) void router.push('/chat')
  }

  return { currentWorkspaceId, selectedWorkspaceId, setSelectedWorkspaceId }
}

export function clearSelectedWorkspaceIf(workspaceId: string) {
  if (selectedWorkspaceId.value === workspaceId) selectedWorkspaceId.value = null
}
