import { ref } from 'vue'
import { isMdBreakpoint } from '../platform/isMdBreakpoint'
import { usePreference } from './preferences'
import { useHaptics } from './useHaptics'

export type SidebarStatus = 'OPEN' | 'CLOSE'

const sidebarStatus = ref<SidebarStatus>('OPEN')
/** Whether the sidebar is open as a drawer over the page. */
const isDrawerOpen = ref(false)

/** One sidebar: a docked column on wide windows, a drawer on narrow ones. */
export function useSidebar() {
  const persistedStatus = usePreference('sidebarOpen')
  const haptics = useHaptics()

  /** Saved only on wide windows, since the drawer always starts closed. */
  function choose(status: SidebarStatus) {
    sidebarStatus.value = status
    if (!isMdBreakpoint()) persistedStatus.value = status
    haptics.drawer()
  }

  function closeSidebar() {
    if (sidebarStatus.value !== 'CLOSE') choose('CLOSE')
  }

  return {
    sidebarStatus,
    isDrawerOpen,
    persistedStatus,
    toggleSidebar: () => choose(sidebarStatus.value === 'OPEN' ? 'CLOSE' : 'OPEN'),
    closeSidebar,
    /** For what opens in the page, which the drawer covers. */
    closeDrawer() {
      if (isMdBreakpoint()) closeSidebar()
    },
    setSidebarEphemeral(status: SidebarStatus) {
      sidebarStatus.value = status
    },
    reconcileFromPreference() {
      sidebarStatus.value = isMdBreakpoint() ? 'CLOSE' : persistedStatus.value
    },
  }
}
