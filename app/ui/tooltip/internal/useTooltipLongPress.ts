import { onLongPress, useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref, watch } from 'vue'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'
import { useHaptics } from '@/foundation/platform/useHaptics'

const HOLD_MS = 480
const TOLERANCE_PX = 14
const LINGER_MS = 420

export interface TooltipLongPressOptions {
  reference: Ref<HTMLElement | undefined>
  onShow: () => void
  onHide: () => void
  shouldLingerHide: () => boolean
}

/** On touch-first devices a tap only acts; a long press shows the tooltip, which stays a moment longer. */
export function useTooltipLongPress({
  reference,
  onShow,
  onHide,
  shouldLingerHide,
}: TooltipLongPressOptions) {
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

  /** Whoever held a button to read its name did not mean to press it. */
  function swallowClick(event: Event) {
    if (!wasHeld) return
    wasHeld = false
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  /** The browser's own menu for a held link or picture would cover the tooltip. */
  function keepMenuAway(event: Event) {
    if (prefersLongPress.value) event.preventDefault()
  }

  /** A lifted finger also leaves the element, which would close the tooltip at once. */
  function keepOpen(event: PointerEvent) {
    if (wasHeld && event.pointerType === 'touch') event.stopImmediatePropagation()
  }

  useEventListener(reference, 'pointerleave', keepOpen, { capture: true })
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
    {
      delay: HOLD_MS,
      distanceThreshold: TOLERANCE_PX,
      onMouseUp: (_duration, _distance, isLongPress) => {
        if (!isLongPress || !shouldLingerHide()) return
        clearTimeout(lingering)
        lingering = setTimeout(onHide, LINGER_MS)
      },
    },
  )
  return { prefersLongPress }
}
