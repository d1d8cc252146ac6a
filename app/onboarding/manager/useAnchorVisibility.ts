import { useIntersectionObserver, useTimeoutFn } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'

const COACH_MARK_VISIBLE_RATIO = 0.6
/** Long enough for a smooth scroll. */
const ARRIVAL_MS = 1500

/** Whether most of the anchor is on screen. A new anchor gets some time to be scrolled into view. */
export function useAnchorVisibility(
  anchor: Readonly<Ref<HTMLElement | null | undefined>>,
  isOpen: Readonly<Ref<boolean>>,
) {
  const isSeen = ref(false)
  const arrival = useTimeoutFn(() => {}, ARRIVAL_MS, { immediate: false })

  useIntersectionObserver(
    anchor,
    (entries) => {
      const last = entries.at(-1)
      if (!last || last.target !== anchor.value) return
      isSeen.value = last.isIntersecting && last.intersectionRatio >= COACH_MARK_VISIBLE_RATIO
      if (isSeen.value) arrival.stop()
    },
    { threshold: COACH_MARK_VISIBLE_RATIO },
  )
  watch(
    anchor,
    (element) => {
      if (element && isOpen.value) arrival.start()
      else arrival.stop()
      isSeen.value = false
    },
    { flush: 'sync' },
  )

  return computed(() => isSeen.value || arrival.isPending.value)
}
