import { onLongPress, useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref, watch } from 'vue'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'
import { useHaptics } from '@/foundation/preferences/useHaptics'

const HOLD_MS = 480
const TOLERANCE_PX = 14
const LINGER_MS = 420

export interface TooltipLongPressOptions {
  reference: Ref<HTMLElement | undefined>
  onShow: () => void
  onHide: () => void
}

/** On touch devices, a long press shows the tooltip. */
export function useTooltipLongPress({ reference, onShow, onHide }: TooltipLongPressOptions) {
  const prefersLongPress = useCoarsePointer()
  const haptics = useHaptics()
  let lingering: ReturnType<typeof setTimeout> | undefined
  let wasHeld = false

  watch([prefersLongPress, reference], () => clearTimeout(lingering))
  watch(prefersLongPress, onHide)
  onScopeDispose(() => clearTimeout(lingering))

  function press() {
    wasHeld = false
    if (prefersLongPress.value) onHide()
  }

  /** Suppresses the click after a long press. */
  function swallowClick(event: Event) {
    if (!wasHeld) return
    wasHeld = false
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  /** Suppresses the browser's long-press menu, which would cover the tooltip. */
  function keepMenuAway(event: Event) {
    if (prefersLongPress.value) event.preventDefault()
  }

  /** Lifting the finger or scrolling with it sends `pointerleave`, which would close the tooltip at once. */
  function linger(event: Event) {
    if (!wasHeld) return
    event.stopImmediatePropagation()
    clearTimeout(lingering)
    lingering = setTimeout(onHide, LINGER_MS)
  }

  useEventListener(reference, 'pointerleave', linger, { capture: true })
  useEventListener(reference, 'pointerdown', press, { capture: true })
  useEventListener(reference, 'click', swallowClick, { capture: true })
  useEventListener(reference, 'contextmenu', keepMenuAway)
  onLongPress(
    reference,
    () => {
      if (!prefersLongPress.value) return
      wasHeld = true
      haptics.longPress()
      onShow()
    },
    { delay: HOLD_MS, distanceThreshold: TOLERANCE_PX },
  )
  return { prefersLongPress }
}
