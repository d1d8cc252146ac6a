import { refAutoReset, useTimeoutFn } from '@vueuse/core'
import { ref, watch } from 'vue'
import { useLasting } from '@/foundation/loading/useLasting'

const DIM_AFTER_MS = 400
const RISE_MS = 280
const SETTLE_MS = 600

/** Animation state of the user's own message while it is being sent. */
export function useSendingLook(isOwn: () => boolean, status: () => string | null) {
  const isDimmed = useLasting(() => isOwn() && status() === 'PENDING', DIM_AFTER_MS)
  const isSettling = refAutoReset(false, SETTLE_MS)
  const rises = ref(isOwn() && status() === 'PENDING')
  const mountedAt = performance.now()

  const restOfRise = () => (rises.value ? Math.max(0, RISE_MS - (performance.now() - mountedAt)) : 0)
  const settling = useTimeoutFn(
    () => {
      // Prevents a second animation.
      rises.value = false
      isSettling.value = true
    },
    restOfRise,
    { immediate: false },
  )
  watch(status, (current, previous) => {
    if (isOwn() && previous === 'PENDING' && current === 'COMPLETED') settling.start()
  })

  return { rises, isDimmed, isSettling }
}
