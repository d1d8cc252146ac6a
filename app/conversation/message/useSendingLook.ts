import { onBeforeUnmount, ref, watch } from 'vue'

const DIM_AFTER_MS = 400
const RISE_MS = 280
const SETTLE_MS = 600

/** Animation state of the user's own message while it is being sent. */
export function useSendingLook(isOwn: () => boolean, status: () => string | null) {
  const isDimmed = ref(false)
  const isSettling = ref(false)
  const rises = ref(isOwn() && status() === 'PENDING')
  const mountedAt = performance.now()
  let dimTimer: ReturnType<typeof setTimeout> | undefined
  let settleTimer: ReturnType<typeof setTimeout> | undefined

  watch(
    () => isOwn() && status() === 'PENDING',
    (isPending) => {
      clearTimeout(dimTimer)
      isDimmed.value = false
      if (!isPending) return
      dimTimer = setTimeout(() => {
        isDimmed.value = true
      }, DIM_AFTER_MS)
    },
    { immediate: true },
  )

  watch(status, (current, previous) => {
    if (!isOwn() || previous !== 'PENDING' || current !== 'COMPLETED') return
    clearTimeout(settleTimer)
    const risesFor = rises.value ? Math.max(0, RISE_MS - (performance.now() - mountedAt)) : 0
    settleTimer = setTimeout(() => {
      // Prevents a second animation.
      rises.value = false
      isSettling.value = true
      settleTimer = setTimeout(() => {
        isSettling.value = false
      }, SETTLE_MS)
    }, risesFor)
  })

  onBeforeUnmount(() => {
    clearTimeout(dimTimer)
    clearTimeout(settleTimer)
  })

  return { rises, isDimmed, isSettling }
}
