import { useEventListener } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { rangeBetween } from './librarySelection'

/** The rows between the last one that was clicked and the one that is pointed at while Shift is held. */
export function useShiftRangeSelection<Row extends { id: string }>(rows: Readonly<Ref<readonly Row[]>>) {
  const isShiftHeld = ref(false)
  const anchorId = ref<string | null>(null)
  const pointedId = ref<string | null>(null)

  useEventListener(window, ['keydown', 'keyup'], ({ shiftKey }) => {
    isShiftHeld.value = shiftKey
  })
  // A key that is released in another window sends no event here.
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
