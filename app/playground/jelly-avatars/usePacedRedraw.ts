import { useElementVisibility } from '@vueuse/core'
import { onScopeDispose, type Ref, shallowRef, watch } from 'vue'

const waiting = new Set<() => void>()
let frame: number | undefined

/**
 * Follows `source` for a group of avatars. A browser takes milliseconds to load each SVG image, so groups take
 * turns, one a frame, and a group off screen waits until it returns.
 */
export function usePacedRedraw<Value>(element: Readonly<Ref<HTMLElement | null>>, source: () => Value) {
  const isInView = useElementVisibility(element, { rootMargin: '100px' })
  const value = shallowRef(source())

  function redraw() {
    value.value = source()
  }

  watch([source, isInView], ([latest]) => {
    if (!isInView.value || latest === value.value) return
    waiting.add(redraw)
    frame ??= requestAnimationFrame(redrawNext)
  })
  onScopeDispose(() => waiting.delete(redraw))

  return value
}

function redrawNext() {
  const [redraw] = waiting
  if (redraw) waiting.delete(redraw)
  redraw?.()
  frame = waiting.size > 0 ? requestAnimationFrame(redrawNext) : undefined
}
