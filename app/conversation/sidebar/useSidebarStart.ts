import { useRoute } from 'vue-router'
import { isMdBreakpoint } from '@/foundation/platform/isMdBreakpoint'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'
import { usePreference } from '@/foundation/preferences/preferences'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { onUserDeparture } from '@/session/state/userDeparture'

let hasStarted = false
onUserDeparture(() => {
  hasStarted = false
})

/**
 * Restores the sidebar on wide windows. On phones the chat's opens at start, unless the URL names a conversation or
 * an overlay, or the device knows of no conversations yet: later it would cover what somebody is about to press.
 * A zoomed page on a laptop starts in the text. Call it before the sidebar is drawn, which would move otherwise.
 */
export function useSidebarStart({ isChat = false } = {}) {
  if (hasStarted) return
  hasStarted = true
  const { setSidebarEphemeral, reconcileFromPreference } = useSidebar()
  reconcileFromPreference()
  const { params, hash } = useRoute()
  if (!isChat || !isMdBreakpoint() || !useCoarsePointer().value || params.id || hash) return
  if (usePreference('hasConversations').value) setSidebarEphemeral('OPEN')
}
