import { onLongPress, useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref, watch } from 'vue'
import { useHaptics } from '../../shell/foundation/useHaptics'
import { usePrefersLongPress } from '../usePrefersLongPress'

const HOLD_MS = 480
const TOLERANCE_PX = 14
const LINGER_MS = 420

export interface TooltipLongPressOptions {
  reference: Ref<HTMLElement | undefined>
  onShow: () => void
  onHide: () => void
  shouldLingerHide: () => boolean
}

/** On touch-first devices a tap only acts; the tooltip opens on a long press and stays a moment longer. */
export function useTooltipLongPress({
  reference,
  onShow,
  onHide,
  shouldLingerHide,
}: TooltipLongPressOptions) {
  const prefersLongPress = usePrefersLongPress()
  const haptics = useHaptics()
  let lingering: ReturnType<typeof setTimeout> | undefined
  let swallowsClick = false

  watch([prefersLongPress, reference], () => clearTimeout(lingering))
  watch(prefersLongPress, onHide)
  onScopeDispose(() => clearTimeout(lingering))

  useEventListener(reference, 'mouseenter', () => prefersLongPress.value || onShow())
  useEventListener(reference, 'focus', () => prefersLongPress.value || onShow())
  useEventListener(reference, 'mouseleave', () => prefersLongPress.value || onHide())
  useEventListener(reference, 'blur', onHide)

  useEventListener(
    reference,
    'pointerdown',
    () => {
      swallowsClick = false
      if (prefersLongPress.value) onHide()
    },
    { capture: true },
  )
  // Whoever held a button to read its name did not mean to press it.
  useEventListener(
    reference,
    'click',
    (event: MouseEvent) => {
      if (!swallowsClick) return
      swallowsClick = false
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    { capture: true },
  )
  // The system's own menu for a held link or picture would cover the tooltip.
  useEventListener(reference, 'contextmenu', (event: Event) => swallowsClick && event.preventDefault())

  onLongPress(
    reference,
    () => {
      if (!prefersLongPress.value) return
      swallowsClick = true
      haptics.longPress()
      onShow()
    },
    {
      delay: HOLD_MS,
      distanceThreshold: TOLERANCE_PX,
      onMouseUp: (_held, _distance, isLongPress) => {
        if (!isLongPress || !shouldLingerHide()) return
        clearTimeout(lingering)
        lingering = setTimeout(onHide, LINGER_MS)
      },
    },
  )

  return { prefersLongPress }
}
