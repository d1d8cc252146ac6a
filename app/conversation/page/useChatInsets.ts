import { useElementSize } from '@vueuse/core'
import { computed, onUnmounted, type Ref, watchEffect } from 'vue'
import { remPx } from '@/foundation/platform/remPx'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useSafeAreaInsets } from '@/ui/layout/useSafeAreaInsets'
import { toastClearance } from '@/ui/toast/toastClearance'
import { useComposerOverlayBand } from './composerOverlays'

const HEADER_PX = remPx(56)

/** Insets of the transcript in pixels. `foot` contains the composer and what is stacked above it. */
export function useChatInsets(foot: Readonly<Ref<HTMLElement | null>>, hasTranscript: () => boolean) {
  const isMobile = useIsMobile()
  const safeArea = useSafeAreaInsets()
  const { height } = useElementSize(foot, undefined, { box: 'border-box' })
  const composerHeight = computed(() => Math.round(height.value))

  watchEffect(() => {
    const isDocked = hasTranscript() || isMobile.value
    toastClearance.value = isDocked ? `${composerHeight.value}px` : '0'
  })
  onUnmounted(() => (toastClearance.value = '0'))

  return {
    topInset: computed(() => HEADER_PX + Math.round(safeArea.top)),
    bottomInset: computed(() => (hasTranscript() ? composerHeight.value : 0)),
    /** What floats above the composer. */
    bandHeight: useComposerOverlayBand(foot),
  }
}
