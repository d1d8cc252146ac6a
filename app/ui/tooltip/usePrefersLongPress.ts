import { useMediaQuery } from '@vueuse/core'

/** True on touch-first devices, where a tooltip opens by a long press instead of hovering. */
export function usePrefersLongPress() {
  return useMediaQuery('(hover: none), (pointer: coarse)')
}
