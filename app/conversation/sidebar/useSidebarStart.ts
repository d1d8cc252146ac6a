import { useEventListener, whenever } from '@vueuse/core'
import { watchEffect } from 'vue'
import { useRoute } from 'vue-router'
import { isMdBreakpoint } from '@/foundation/platform/isMdBreakpoint'
import { usePreference } from '@/foundation/preferences/preferences'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { onUserDeparture } from '@/session/state/userDeparture'
import type { useListedConversations } from './useListedConversations'

let hasStarted = false
onUserDeparture(() => {
  hasStarted = false
})

/**
 * A visit begins with the sidebar as it was left on a wide window. On a phone the given list comes first, unless
 * a conversation was asked for, there is nothing to list, or the person has begun to do something.
 */
export function useSidebarStart(listed?: ReturnType<typeof useListedConversations>) {
  /** Remembered, so that the next visit needn't wait for the list. */
  const hasConversations = usePreference('hasConversations')
  watchEffect(() => {
    if (listed && !listed.state.isPending && !listed.state.isError)
      hasConversations.value = listed.conversations.value.length > 0
  })

  if (hasStarted) return
  hasStarted = true
  const { setSidebarEphemeral, reconcileFromPreference } = useSidebar()
  reconcileFromPreference()
  if (!listed || !isMdBreakpoint() || useRoute().params.id) return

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
