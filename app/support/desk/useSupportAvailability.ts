import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { useSupportDesk } from './useSupportDesk'

/** Waits for the desk, and again on request. */
export function useSupportAvailability() {
  const desk = useSupportDesk()
  const status = shallowRef(desk.status())
  const isWaiting = ref(false)
  const closing = new AbortController()

  async function check() {
    if (isWaiting.value) return
    isWaiting.value = true
    // It rejects only when the overlay has closed.
    status.value = await desk.waitUntilReady(closing.signal).catch(() => status.value)
    isWaiting.value = false
  }

  void check()
  onScopeDispose(() => closing.abort())

  return {
    unavailableReason: computed(() => (status.value.ready ? null : status.value.reason)),
    isWaiting,
    check,
  }
}
