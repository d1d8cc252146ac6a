import { computed } from 'vue'
import { usePreference } from '../shell/foundation/preferences'

export function useSidebarStyle() {
  const sidebarStyle = usePreference('sidebarStyle')
  return { sidebarStyle, isIsland: computed(() => sidebarStyle.value === 'island') }
}
