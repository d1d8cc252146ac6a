import { type MaybeRefOrGetter, type Ref, ref, toValue, watch } from 'vue'

/** True from the first opening on. Delays loading the content, but keeps it for the closing animation. */
export function useWasOpen(isOpen: MaybeRefOrGetter<boolean | undefined>): Readonly<Ref<boolean>> {
  const wasOpen = ref(false)
  watch(
    () => toValue(isOpen),
    (open) => {
      if (open) wasOpen.value = true
    },
    { immediate: true, flush: 'sync' },
  )
  return wasOpen
}
