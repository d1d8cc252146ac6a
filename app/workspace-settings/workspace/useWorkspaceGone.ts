import { whenever } from '@vueuse/core'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'

/** Calls back when the workspace has been deleted, left or lost. */
export function useWorkspaceGone(workspaceId: () => string | null | undefined, onGone: () => void) {
  const { data: workspaces } = useWorkspaceListQuery()
  const isGone = () => Boolean(workspaceId() && workspaces.value?.every(({ id }) => id !== workspaceId()))
  whenever(isGone, onGone, { immediate: true })
}
