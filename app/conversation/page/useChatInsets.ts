import { useElementSize } from '@vueuse/core'
import { computed, onUnmounted, type Ref, watchEffect } from 'vue'
import { remPx } from '@/foundation/platform/remPx'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useSafeAreaInsets } from '@/ui/layout/useSafeAreaInsets'
import { useComposerOverlayBand } from './composerOverlays'

const HEADER_PX = remPx(56)

/**
 * The transcript runs under header and composer, and keeps clear of both. All in pixels.
 * `foot` holds the composer and what stands above it; in a new chat it stands free.
 */
export function useChatInsets(foot: Readonly<Ref<HTMLElement | null>>, hasTranscript: () => boolean) {
  const isMobile = useIsMobile()
  const safeArea = useSafeAreaInsets()
  const { height } = useElementSize(foot, undefined, { box: 'border-box' })
  const composerHeight = computed(() => Math.round(height.value))

  // Toasts stay off what one is writing.
  const pageStyle = document.documentElement.style
  watchEffect(() => {
    const isDocked = hasTranscript() || isMobile.value
    pageStyle.setProperty('--toast-clearance', isDocked ? `${composerHeight.value}px` : '0')
  })
  onUnmounted(() => pageStyle.removeProperty('--toast-clearance'))

  return {
    topInset: computed(() => HEADER_PX + Math.round(safeArea.top)),
    bottomInset: computed(() => (hasTranscript() ? composerHeight.value : 0)),
    /** What floats above the composer. */
    bandHeight: useComposerOverlayBand(foot),
  }
}
