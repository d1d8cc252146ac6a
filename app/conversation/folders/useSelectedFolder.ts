import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'
import { useFoldersQuery } from '@/server-state/folders/folderQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'

interface FolderSelection {
  workspaceId: string
  folderId: string
}

const stored = createPersistedSelection('folder')

/** The folder that new conversations go into. */
export function useSelectedFolder() {
  const router = useRouter()
  const { currentWorkspaceId, selectedWorkspaceId } = useCurrentWorkspace()
  const { data: workspaces } = useWorkspaceListQuery()
  const { data: folders } = useFoldersQuery(currentWorkspaceId)

  const currentFolderId = computed(() => {
    const selection = readSelection(stored.value)
    // After a reload, the folder stays open while the workspaces load.
    const likelyWorkspaceId = selectedWorkspaceId.value ?? selection?.workspaceId
    const workspaceId = workspaces.value ? currentWorkspaceId.value : likelyWorkspaceId
    if (!selection || selection.workspaceId !== workspaceId) return null
    const isThere = !folders.value || folders.value.some(({ id }) => id === selection.folderId)
    return isThere ? selection.folderId : null
  })

  return {
    currentFolderId,
    currentFolder: computed(() => folders.value?.find(({ id }) => id === currentFolderId.value) ?? null),
    setSelectedFolderId(
      folderId: string | null,
      { workspaceId = currentWorkspaceId.value, exitConversation = false } = {},
    ) {
      stored.value = folderId && workspaceId ? JSON.stringify({ workspaceId, folderId }) : null
      if (exitConversation) void router.push('/chat')
    },
  }
}

function readSelection(text: string | null): FolderSelection | null {
  try {
    return text ? JSON.parse(text) : null
  } catch {
    return null
  }
}
