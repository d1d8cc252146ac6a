import { useMediaQuery } from '@vueuse/core'

/** Whether the window is as narrow as a phone. */
export function useIsMobile() {
  return useMediaQuery('(max-width: 767.98px)')
}
