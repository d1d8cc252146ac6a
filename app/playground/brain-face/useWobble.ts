import { useTimeoutFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'

const RELEASE_MS = 30

/** An animation that ends makes the corners jump. Held inline for a moment, they ease back by transition. */
export function useWobble() {
  const isWobbling = ref(false)
  const heldCorners = shallowRef<{ borderRadius: string }>()
  const release = useTimeoutFn(letGo, RELEASE_MS, { immediate: false })

  function letGo() {
    heldCorners.value = undefined
  }

  function start() {
    release.stop()
    letGo()
    isWobbling.value = true
  }

  function stop({ currentTarget }: PointerEvent) {
    if (!isWobbling.value) return
    heldCorners.value = { borderRadius: getComputedStyle(currentTarget as Element).borderRadius }
    isWobbling.value = false
    release.start()
  }

  return { isWobbling, heldCorners, start, stop }
}
