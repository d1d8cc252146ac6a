import { computed } from 'vue'
import { useChatMessageIndexState } from '@/conversation/message-index/useChatMessageIndexState'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useIsMobile } from '@/ui/layout/useIsMobile'

/** A phone's side drawers are not modal: they cover the page while its anchors report themselves fully visible. */
export function useOpenDrawers() {
  const isMobile = useIsMobile()
  const { sidebarStatus } = useSidebar()
  const { isDrawerOpen } = useChatMessageIndexState()
  return {
    isSidebarDrawerOpen: computed(() => isMobile.value && sidebarStatus.value === 'OPEN'),
    isIndexDrawerOpen: computed(() => isMobile.value && isDrawerOpen.value),
  }
}
