import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useHapticToast } from '@/ui/toast/useHapticToast'

/** Opens a workspace that was asked for here. Who has gone on to something else is only told that it is ready. */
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
