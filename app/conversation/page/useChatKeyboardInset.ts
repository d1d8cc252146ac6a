import { useEventListener } from '@vueuse/core'
import { onMounted, ref } from 'vue'
import { usePlatform } from '../../shell/foundation/usePlatform'

/** Less than this is a browser's bar, not a keyboard. */
const KEYBOARD_PX = 96

/** How much of the page an open keyboard covers, as a CSS length. */
export function useChatKeyboardInset() {
  const inset = ref('0px')
  const viewport = window.visualViewport
  if (!viewport || usePlatform().isAndroidShell) return inset

  function measure() {
    if (!viewport) return
    const covered = Math.round(window.innerHeight - viewport.height - viewport.offsetTop)
    // Zoomed in, the viewport is small without any keyboard.
    inset.value = viewport.scale <= 1.01 && covered >= KEYBOARD_PX ? `${covered}px` : '0px'
  }

  useEventListener(viewport, ['resize', 'scroll'], measure, { passive: true })
  useEventListener(window, 'orientationchange', () => setTimeout(measure))
  onMounted(measure)
  return inset
}
