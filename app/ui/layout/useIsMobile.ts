import { useMediaQuery } from '@vueuse/core'

/** Whether the window is as narrow as a phone. */
export function useIsMobile() {
  return useMediaQuery('(max-width: 47.99875rem)')
}
