import { computed } from 'vue'
import { isRouteChangePending } from '../navigation/pendingRouteChange'
import { brainOverlayHash, parseBrainOverlayHash } from './brainOverlayHash'
import { useOverlayHash } from './overlayHash'

/**
 * Opening the overlay or an entry adds a history entry. Switching Brains and closing replace the last one.
 */
export function useBrainOverlay() {
  const { route, router, pushHash, replaceHash } = useOverlayHash()
  const state = computed(() => parseBrainOverlayHash(route.hash))

  async function write(navigate: typeof pushHash, hash: string) {
    if (!isRouteChangePending() && hash !== route.hash) await navigate(hash)
  }

  return {
    isOpen: computed(() => state.value.open),
    activeBrainId: computed(() => state.value.brainId),
    activeEntryId: computed(() => state.value.entryId),
    isOnBrainPage: computed(
      () => route.name === 'brains-brainId' && route.params.brainId === state.value.brainId,
    ),
    openBrain: (brainId: string, entryId?: string) =>
      write(state.value.open ? replaceHash : pushHash, brainOverlayHash(brainId, entryId)),
    openBrainEntry: (brainId: string, entryId: string) => write(pushHash, brainOverlayHash(brainId, entryId)),
    async clearBrainEntry() {
      if (state.value.brainId) await write(replaceHash, brainOverlayHash(state.value.brainId))
    },
    async closeBrain() {
      if (state.value.open) await write(replaceHash, '')
    },
    async openBrainPage(brainId: string, entryId?: string | null) {
      await router.push({
        name: 'brains-brainId',
        params: { brainId },
        query: entryId ? { entry: entryId } : {},
      })
    },
  }
}
