import { ref } from 'vue'

/** A popup that exists only after its first use: a transcript has hundreds of them, and few are ever opened. */
export function useLazyPopup() {
  const isOpen = ref(false)
  const isNeeded = ref(false)
  return {
    isOpen,
    isNeeded,
    toggle() {
      isNeeded.value = true
      isOpen.value = !isOpen.value
    },
  }
}
