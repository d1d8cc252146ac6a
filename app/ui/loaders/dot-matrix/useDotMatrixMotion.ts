import { computed, type MaybeRefOrGetter, onScopeDispose, ref, toValue, watch } from 'vue'
import { useReducedMotion } from '@/foundation/preferences/reducedMotion'
import type { DotMatrixPhase } from './dotMatrixGrid'

interface HoverPhaseOptions {
  animated: MaybeRefOrGetter<boolean>
  hoverAnimated: MaybeRefOrGetter<boolean>
  speed: MaybeRefOrGetter<number>
}

/** Whether the loader is animated: always, on hover, or never with reduced motion. */
export function useDotMatrixMotion(props: { animated: boolean; hoverAnimated: boolean; speed: number }) {
  const reducedMotion = useReducedMotion()
  const hover = useDotMatrixHoverPhase({
    animated: () => props.animated && !reducedMotion.value,
    hoverAnimated: () => props.hoverAnimated && !reducedMotion.value,
    speed: () => props.speed,
  })
  return { reducedMotion, ...hover }
}

export function useDotMatrixHoverPhase({ animated, hoverAnimated, speed }: HoverPhaseOptions) {
  const hovered = ref<DotMatrixPhase>('idle')
  let ripple: ReturnType<typeof setTimeout> | undefined

  const phase = computed<DotMatrixPhase>(() => {
    if (toValue(hoverAnimated)) return hovered.value
    return toValue(animated) ? 'loadingRipple' : 'idle'
  })

  function onMouseEnter() {
    if (!toValue(hoverAnimated)) return
    clearTimeout(ripple)
    hovered.value = 'collapse'
    const pace = toValue(speed) > 0 ? toValue(speed) : 1
    ripple = setTimeout(
      () => {
        hovered.value = 'hoverRipple'
      },
      Math.max(1, Math.round(300 / pace)),
    )
  }

  function onMouseLeave() {
    clearTimeout(ripple)
    hovered.value = 'idle'
  }

  watch(() => toValue(hoverAnimated), onMouseLeave)
  onScopeDispose(onMouseLeave)
  return { phase, onMouseEnter, onMouseLeave }
}
