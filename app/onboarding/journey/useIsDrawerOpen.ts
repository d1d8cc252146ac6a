import { computed } from 'vue'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useIsMobile } from '@/ui/layout/useIsMobile'

/** On a phone the open sidebar covers the page, whose anchors still report themselves fully visible. */
export function useIsDrawerOpen() {
  const isMobile = useIsMobile()
  const { sidebarStatus } = useSidebar()
  return computed(() => isMobile.value && sidebarStatus.value === 'OPEN')
}
