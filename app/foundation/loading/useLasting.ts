import { ref, watch } from 'vue'

/** True once the condition has held for that long, so that what is soon over isn't shown. */
export function useLasting(condition: () => boolean, milliseconds: number) {
  const isLasting = ref(false)
  watch(
    condition,
    (holds, _, onCleanup) => {
      isLasting.value = false
      if (!holds) return
      const timer = setTimeout(() => {
        isLasting.value = true
      }, milliseconds)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return isLasting
}
