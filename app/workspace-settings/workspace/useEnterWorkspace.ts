import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useHapticToast } from '@/ui/toast/useHapticToast'

/**
 * Opens a new workspace. Only shows a toast if the user has gone on to something else: `isAwaited` tells
 * so for what stays mounted.
 */
export function useEnterWorkspace(isAwaited = () => true) {
  const { setSelectedWorkspaceId } = useCurrentWorkspace()
  const { toast } = useHapticToast()
  let isHere = true
  onScopeDispose(() => {
    isHere = false
  })

  return (workspaceId: string, message: string) => {
    const enter = () => setSelectedWorkspaceId(workspaceId, { exitConversation: true })
    const isExpected = isHere && isAwaited()
    if (isExpected) enter()
    void toast.success(
      message,
      isExpected ? undefined : { action: { label: translate('open'), onClick: enter } },
    )
  }
}
