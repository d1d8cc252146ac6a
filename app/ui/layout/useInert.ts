import { ref, watch } from 'vue'
import { framePainted } from '@/foundation/platform/framePainted'

/**
 * For `inert`, which styles and paints everything inside anew: set once the frame that answers the press is on the
 * screen, and taken away at once.
 */
export function useInert(isOff: () => boolean) {
  const isInert = ref(isOff())
  watch(isOff, async (is) => {
    if (is) await framePainted()
    isInert.value = isOff()
  })
  return isInert
}
