import { whenever } from '@vueuse/core'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'

/** Calls the callback when the workspace was deleted or left, or access was lost. */
export function useWorkspaceGone(workspaceId: () => string | null | undefined, onGone: () => void) {
  const { data: workspaces } = useWorkspaceListQuery()
  const isGone = () => Boolean(workspaceId() && workspaces.value?.every(({ id }) => id !== workspaceId()))
  whenever(isGone, onGone, { immediate: true })
}
