import { useEventListener } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { rangeBetween } from './librarySelection'

/** The range from the last clicked row to the hovered one while Shift is held. */
export function useShiftRangeSelection<Row extends { id: string }>(rows: Readonly<Ref<readonly Row[]>>) {
  const isShiftHeld = ref(false)
  const anchorId = ref<string | null>(null)
  const pointedId = ref<string | null>(null)

  useEventListener(window, ['keydown', 'keyup'], ({ shiftKey }) => {
    isShiftHeld.value = shiftKey
  })
  // A key released in another window sends no event.
  useEventListener(window, ['blur', 'visibilitychange'], () => {
    isShiftHeld.value = false
  })

  const rangeTo = (id: string | null) => rangeBetween(rows.value, anchorId.value, id)

  return {
    isShiftHeld,
    anchorId,
    range: computed(() => (isShiftHeld.value ? rangeTo(pointedId.value) : null)),
    rangeTo,
    point(id: string) {
      pointedId.value = id
    },
    unpoint(id: string) {
      if (pointedId.value === id) pointedId.value = null
    },
  }
}
