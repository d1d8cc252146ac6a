/*
 * Connects a slider to the tier rules. While dragging, the exact position is kept apart from the
 * committed value: thumb and fraction follow the former, and the caller's ref gets the snapped
 * one. Keys and tier buttons write straight to that ref.
 */
import { useEventListener } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import {
  fractionOf,
  isDiscrete,
  snapValue,
  type TierScale,
  tierLabel,
  tierValue,
  valueForKey,
} from './tierRules'

/** The thumb follows the pointer while dragging. The value snaps to the steps. */
export function useTierSlider(value: Ref<number>, scale: () => TierScale, topName: string) {
  const { locale } = useLocale()
  const isDragging = ref(false)
  // Null means that no drag is shown and the committed value counts.
  const dragged = ref<number | null>(null)
  const shown = computed(() => dragged.value ?? value.value)

  function endDrag() {
    isDragging.value = false
    dragged.value = null
  }
  // Listens on the window, since the pointer may be released outside the slider.
  useEventListener(window, ['pointerup', 'pointercancel'], endDrag)

  return {
    isDragging,
    shown,
    fraction: computed(() => fractionOf(shown.value, scale())),
    isAtMax: computed(() => value.value >= scale().max),
    label: computed(() => tierLabel(value.value, shown.value, scale(), topName)),
    /** Fine enough for the thumb to glide. */
    sliderStep: computed(() => (isDiscrete(scale()) ? (scale().step || 1) / 100 : scale().step)),
    onPointerDown() {
      isDragging.value = true
    },
    onSlide([next = scale().min]: number[] = []) {
      // At 2.6 on whole steps the thumb stays at 2.6 while the value becomes 3. Once the drag
      // ends, `shown` falls back to 3.
      dragged.value = isDragging.value ? next : null
      value.value = snapValue(next, scale())
    },
    onKeyDown(event: KeyboardEvent) {
      const next = valueForKey(event.key, value.value, scale(), locale.value.dir === 'rtl')
      // Keys without a rule, such as Tab, keep their usual effect.
      if (next === null) return
      event.preventDefault()
      event.stopPropagation()
      value.value = next
    },
    chooseTier(index: number) {
      value.value = tierValue(index, scale())
    },
  }
}
