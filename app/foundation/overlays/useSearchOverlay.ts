import { computed } from 'vue'
import { holdTyping, takeTyping } from '../shortcuts/earlyTyping'
import { useOverlayHash } from './overlayHash'

const SEARCH_HASH = '#search'

export function useSearchOverlay() {
  const { route, pushHash, replaceHash } = useOverlayHash()
  const isOpen = computed(() => route.hash === SEARCH_HASH)
  return {
    isOpen,
    openSearch: async () => {
      if (isOpen.value) return
      holdTyping()
      await pushHash(SEARCH_HASH)
      if (!isOpen.value) takeTyping()
    },
    closeSearch: async () => {
      if (isOpen.value) await replaceHash('')
    },
  }
}
