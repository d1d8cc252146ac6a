import { ref } from 'vue'

/** Mounts a popup on first use, since a transcript has hundreds of them. */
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
