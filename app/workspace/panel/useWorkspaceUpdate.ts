import type { Workspace } from '@api/records'
import { useUpdateWorkspaceMutation } from '@/server-state/workspaces/workspaceMutations'
import { reportOutcome } from '@/ui/toast/reportOutcome'

type Settings = Partial<Pick<Workspace, 'name' | 'enabled' | 'whiteList' | 'creditUsage'>>

/**
 * Saves one change at a time, with a toast. Sends only the changed fields, so that managers don't
 * overwrite each other.
 */
export function useWorkspaceUpdate(workspace: () => Workspace) {
  const { mutateAsync, isPending: isUpdating } = useUpdateWorkspaceMutation()

  async function update(data: Settings, successText: string) {
    if (isUpdating.value) return false
    return reportOutcome(mutateAsync({ workspaceId: workspace().id, data }), successText)
  }

  return { update, isUpdating }
}
