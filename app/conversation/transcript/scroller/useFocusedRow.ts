import { useEventListener } from '@vueuse/core'
import { nextTick, type Ref, ref } from 'vue'

/** The key of the row that holds the keyboard focus. */
export function useFocusedRow(contentElement: Ref<HTMLElement | null>) {
  const focusedKey = ref<string | null>(null)

  function track() {
    const row = document.activeElement?.closest<HTMLElement>('[data-row-key]')
    focusedKey.value = row && contentElement.value?.contains(row) ? (row.dataset.rowKey ?? null) : null
  }
  useEventListener(contentElement, 'focusin', track)
  useEventListener(contentElement, 'focusout', () => nextTick(track))

  return focusedKey
}
