import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useLateOpening } from '@/ui/toast/useLateOpening'

/** Opens a new workspace if the user still waits for it. `isAwaited` tells so for what stays mounted. */
export function useEnterWorkspace(isAwaited = () => true) {
  const { setSelectedWorkspaceId } = useCurrentWorkspace()
  const { toast } = useHapticToast()
  const openLate = useLateOpening()

  return (workspaceId: string, message: string) => {
    const enter = () => setSelectedWorkspaceId(workspaceId, { exitConversation: true })
    if (openLate(enter, message, isAwaited())) void toast.success(message)
  }
}
