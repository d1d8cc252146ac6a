import type { Conversation } from '@api/records'
import { watch } from 'vue'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useSelectedFolder } from '../folders/useSelectedFolder'

type OpenedConversation = Pick<Conversation, 'id' | 'workspaceId' | 'parentId'>

/** Selects the opened conversation's workspace and folder in the sidebar, once per opening. */
export function useSidebarFollowing(conversation: () => OpenedConversation | undefined) {
  const { currentWorkspaceId, setSelectedWorkspaceId } = useCurrentWorkspace()
  const { setSelectedFolderId } = useSelectedFolder()
  watch(
    () => conversation()?.id,
    () => {
      const opened = conversation()
      // Those of the laboratory belong to no workspace.
      if (!opened?.workspaceId) return
      const { workspaceId, parentId } = opened
      if (workspaceId !== currentWorkspaceId.value) setSelectedWorkspaceId(workspaceId)
      setSelectedFolderId(parentId === workspaceId ? null : parentId, { workspaceId })
    },
    { immediate: true },
  )
}
