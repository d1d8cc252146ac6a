import { useIntervalFn } from '@vueuse/core'
import { computed, ref, watch } from 'vue'

const COUNTDOWN_MS = 10_000
const TICK_MS = 50

/** Closes a toast after ten seconds without interaction. Returns the progress from 0 to 1. */
export function useToastCountdown({ isPaused, close }: { isPaused: () => boolean; close: () => void }) {
  const elapsed = ref(0)
  let lastTick = 0

  const ticker = useIntervalFn(
    () => {
      const now = performance.now()
      elapsed.value = Math.min(COUNTDOWN_MS, elapsed.value + now - lastTick)
      lastTick = now
      if (elapsed.value < COUNTDOWN_MS) return
      ticker.pause()
      close()
    },
    TICK_MS,
    { immediate: false },
  )

  watch(
    isPaused,
    (paused) => {
      if (paused) return ticker.pause()
      lastTick = performance.now()
      ticker.resume()
    },
    { immediate: true },
  )

  return computed(() => elapsed.value / COUNTDOWN_MS)
}
