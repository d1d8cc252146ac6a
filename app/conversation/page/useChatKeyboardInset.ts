import { useEventListener } from '@vueuse/core'
import { onMounted, onScopeDispose, ref } from 'vue'
import { phoneShell } from '@/foundation/platform/phoneShell'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { trackNativeKeyboardInset } from './nativeKeyboardInset'

/** Smaller changes are browser toolbars. */
const KEYBOARD_PX = 96

/** The height covered by the keyboard, as a CSS length. */
export function useChatKeyboardInset() {
  const inset = ref('0px')
  const { isAndroidShell, isIosShell } = usePlatform()
  const keyboard = phoneShell()?.keyboard
  if (isIosShell && keyboard) {
    const tracker = trackNativeKeyboardInset({
      windowHeight: () => window.innerHeight,
      setInset(next) {
        inset.value = next
      },
    })
    const stops = [
      keyboard.on('willShow', tracker.willShow),
      keyboard.on('willHide', tracker.willHide),
      keyboard.on('didHide', tracker.didHide),
    ]
    useEventListener(window, 'resize', tracker.resized)
    onScopeDispose(() => {
      for (const stop of stops) stop()
    })
    return inset
  }

  const viewport = window.visualViewport
  if (!viewport || isAndroidShell || isIosShell) return inset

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
