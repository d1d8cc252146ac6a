import { computed } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'

export function useSidebarStyle() {
  const sidebarStyle = usePreference('sidebarStyle')
  return { sidebarStyle, isIsland: computed(() => sidebarStyle.value === 'island') }
}
