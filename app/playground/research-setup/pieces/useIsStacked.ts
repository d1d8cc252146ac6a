import { computed } from 'vue'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useSetupFrame } from './setupContext'

/** Two panes don't fit side by side in the phone frame, nor on a real phone. */
export function useIsStacked() {
  const { isCompact } = useSetupFrame()
  const isMobile = useIsMobile()
  return computed(() => isCompact.value || isMobile.value)
}
