import { computed } from 'vue'
import { useChatMessageIndexState } from '@/conversation/message-index/useChatMessageIndexState'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useIsMobile } from '@/ui/layout/useIsMobile'

/** Side drawers on phones aren't modal, so covered anchors still count as visible. */
export function useOpenDrawers() {
  const isMobile = useIsMobile()
  const { sidebarStatus } = useSidebar()
  const { isDrawerOpen } = useChatMessageIndexState()
  return {
    isSidebarDrawerOpen: computed(() => isMobile.value && sidebarStatus.value === 'OPEN'),
    isIndexDrawerOpen: computed(() => isMobile.value && isDrawerOpen.value),
  }
}
