import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useHapticToast } from '@/ui/toast/useHapticToast'

/** Opens a new workspace. If the user has navigated elsewhere, only shows a toast. */
export function useEnterWorkspace() {
  const { setSelectedWorkspaceId } = useCurrentWorkspace()
  const { toast } = useHapticToast()
  let isHere = true
  onScopeDispose(() => {
    isHere = false
  })

  return (workspaceId: string, message: string) => {
    const enter = () => setSelectedWorkspaceId(workspaceId, { exitConversation: true })
    if (isHere) enter()
    void toast.success(message, isHere ? undefined : { action: { label: translate('open'), onClick: enter } })
  }
}
