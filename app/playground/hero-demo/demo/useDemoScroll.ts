import { useEventListener, useMutationObserver, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, type Ref, reactive, watch } from 'vue'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'

interface DemoScrollOptions {
  box: Readonly<Ref<HTMLElement | null>>
  content: Readonly<Ref<HTMLElement | null>>
  run: () => number
  isDamped: () => boolean
  /** The row to come to rest on, once the run has finished. */
  restingRowKey: () => string | null
}

const EDGE_PX = 2
const FOLLOW_WITHIN_PX = 64
const DAMPING = 0.22
const REST_OFFSET_PX = 12
/** All text is revealed when the DOM hasn't changed for this long. */
const QUIET_MS = 250

/** Follows the growing transcript, stops at a given row, and returns at which edges content is hidden. */
export function useDemoScroll({ box, content, run, isDamped, restingRowKey }: DemoScrollOptions) {
  const hidden = reactive({ above: false, below: false })
  let isFollowing = true
  let lastTop = 0
  let frame = 0

  const distanceToEnd = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
    scrollHeight - scrollTop - clientHeight

  function refreshEdges(element: HTMLElement) {
    hidden.above = element.scrollTop > EDGE_PX
    hidden.below = distanceToEnd(element) > EDGE_PX
  }

  function stopGliding() {
    cancelAnimationFrame(frame)
    frame = 0
  }

  function glide(element: HTMLElement) {
    frame = requestAnimationFrame(() => {
      const before = element.scrollTop
      // Browsers round the offset: a step below one pixel would never arrive.
      element.scrollTop += Math.ceil(distanceToEnd(element) * DAMPING)
      frame = 0
      if (element.scrollTop > before) glide(element)
    })
  }

  function follow(element: HTMLElement) {
    if (!isDamped() || prefersReducedMotion()) element.scrollTop = element.scrollHeight
    else if (!frame) glide(element)
  }

  function rest() {
    const key = restingRowKey()
    const row = key && content.value?.querySelector<HTMLElement>(`[data-demo-row="${CSS.escape(key)}"]`)
    if (!row || !isFollowing) return
    isFollowing = false
    stopGliding()
    box.value?.scrollTo({
      top: row.offsetTop - REST_OFFSET_PX,
      behavior: prefersReducedMotion() ? 'instant' : 'smooth',
    })
  }

  function onScroll() {
    if (!box.value) return
    const distance = distanceToEnd(box.value)
    const isNearEnd = distance <= FOLLOW_WITHIN_PX
    // Shrinking content also lowers the offset, but leaves it at the end.
    if (box.value.scrollTop < lastTop && distance > EDGE_PX) {
      stopGliding()
      isFollowing = isNearEnd
    } else if (isNearEnd) isFollowing = true
    lastTop = box.value.scrollTop
    refreshEdges(box.value)
  }

  const { start: restWhenQuiet } = useTimeoutFn(rest, QUIET_MS, { immediate: false })

  useEventListener(box, 'scroll', onScroll, { passive: true })
  useResizeObserver([box, content], () => {
    if (!box.value) return
    if (isFollowing) follow(box.value)
    refreshEdges(box.value)
  })
  useMutationObserver(content, () => restingRowKey() && restWhenQuiet(), {
    childList: true,
    characterData: true,
    subtree: true,
  })
  watch(restingRowKey, () => restWhenQuiet())
  watch(
    run,
    () => {
      isFollowing = true
      lastTop = 0
      if (box.value) follow(box.value)
    },
    { flush: 'post' },
  )
  onScopeDispose(stopGliding)

  return hidden
}
