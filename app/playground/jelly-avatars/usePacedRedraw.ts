import { useElementVisibility } from '@vueuse/core'
import { onScopeDispose, type Ref, shallowRef, watch } from 'vue'

const waiting = new Set<() => void>()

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
    if (waiting.size === 0) requestAnimationFrame(redrawNext)
    waiting.add(redraw)
  })
  onScopeDispose(() => waiting.delete(redraw))

  return value
}

function redrawNext() {
  const [redraw] = waiting
  if (!redraw) return
  waiting.delete(redraw)
  redraw()
  if (waiting.size > 0) requestAnimationFrame(redrawNext)
}
