import { useElementSize } from '@vueuse/core'
import { computed, onUnmounted, type Ref, watchEffect } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { remPx } from '@/foundation/platform/remPx'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useSafeAreaInsets } from '@/ui/layout/useSafeAreaInsets'
import { useComposerOverlayBand } from './composerOverlays'

const HEADER_PX = remPx(56)
const TICKS_PX = 48

interface ChatInsetsOptions {
  /** Holds the composer and what stands above it. */
  foot: Readonly<Ref<HTMLElement | null>>
  /** A new chat has none: its composer stands free. */
  hasTranscript: () => boolean
  /** The index is drawn over the transcript's edge instead of beside it. */
  hasTicks: () => boolean
}

/** The transcript runs under header and composer, and keeps clear of both. All in pixels. */
export function useChatInsets({ foot, hasTranscript, hasTicks }: ChatInsetsOptions) {
  const { locale } = useLocale()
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
    endInset: computed(() => (!isMobile.value && hasTicks() && locale.value.dir === 'ltr' ? TICKS_PX : 0)),
  }
}
