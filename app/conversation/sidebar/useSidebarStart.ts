import { useEventListener, whenever } from '@vueuse/core'
import { watchEffect } from 'vue'
import { useRoute } from 'vue-router'
import { isMdBreakpoint } from '@/foundation/platform/isMdBreakpoint'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'
import { usePreference } from '@/foundation/preferences/preferences'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { onUserDeparture } from '@/session/state/userDeparture'
import type { useListedConversations } from './useListedConversations'

let hasStarted = false
onUserDeparture(() => {
  hasStarted = false
})

/**
 * Restores the sidebar on wide windows. On phones it opens at start, unless the URL names a conversation or an
 * overlay, the list is empty or the user has already interacted. A zoomed page on a laptop starts in the text.
 */
export function useSidebarStart(listed?: ReturnType<typeof useListedConversations>) {
  /** Stored, so that the next visit doesn't wait for the list. */
  const hasConversations = usePreference('hasConversations')
  watchEffect(() => {
    if (listed && !listed.state.isPending && !listed.state.isError)
      hasConversations.value = listed.conversations.value.length > 0
  })

  if (hasStarted) return
  hasStarted = true
  const { setSidebarEphemeral, reconcileFromPreference } = useSidebar()
  reconcileFromPreference()
  const { params, hash } = useRoute()
  if (!listed || !isMdBreakpoint() || !useCoarsePointer().value || params.id || hash) return

  let isBusy = false
  useEventListener(window, ['pointerdown', 'keydown'], () => (isBusy = true), { capture: true, once: true })
  whenever(
    hasConversations,
    () => {
      if (!isBusy && isMdBreakpoint()) setSidebarEphemeral('OPEN')
    },
    { immediate: true, once: true },
  )
}
