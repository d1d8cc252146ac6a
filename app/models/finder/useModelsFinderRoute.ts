import { useEventListener } from '@vueuse/core'
import { computed, onMounted, onUnmounted, watch } from 'vue'
import { isRouteChangePending } from '@/foundation/navigation/pendingRouteChange'
import { useOverlayHash } from '@/foundation/overlays/overlayHash'
import { tabStorage } from '@/foundation/preferences/storage'
import { shouldReopenFinder } from './reopenRecord'

const FINDER_HASH = '#finder'
const REOPEN_KEY = 'ombrix:finder-reopen'

/** Opens the finder through the URL hash, and again after a reload without the hash. */
export function useModelsFinderRoute() {
  const { route, pushHash, replaceHash } = useOverlayHash()
  const isOpen = computed({ get: () => route.hash === FINDER_HASH, set: () => void closeFinder() })
  const canOpen = () => !isOpen.value && !isRouteChangePending()

  const shouldReopen = !route.hash && shouldReopenFinder(tabStorage.read(REOPEN_KEY), route.path, Date.now())
  onMounted(() => {
    if (shouldReopen && canOpen()) void replaceHash(FINDER_HASH)
  })

  function remember() {
    tabStorage.write(REOPEN_KEY, isOpen.value ? JSON.stringify({ path: route.path, at: Date.now() }) : null)
  }
  watch(isOpen, remember, { immediate: true })
  useEventListener('pagehide', remember)
  onUnmounted(() => tabStorage.write(REOPEN_KEY, null))

  async function closeFinder() {
    if (isOpen.value && !isRouteChangePending()) await replaceHash('')
  }

  return {
    isOpen,
    closeFinder,
    async openFinder() {
      if (canOpen()) await pushHash(FINDER_HASH)
    },
  }
}
