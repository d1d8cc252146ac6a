import { useEventListener } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import type { FollowAnimation } from '../follow/followAnimation'
import { useStickToBottom } from '../follow/useStickToBottom'

const SPRING = { damping: 0.7, stiffness: 0.1, mass: 1.25 }
const RELOCK_PX = 70
const ESCAPE_PX = 2
const RESIZE_MS = 400

/** Follows the newest message until the reader turns back, and again once they return to the end. */
export function useEndFollowing({
  startsAtEnd,
  smoothFollow,
  isSettling,
}: {
  startsAtEnd: boolean
  smoothFollow: Ref<boolean>
  isSettling: Ref<boolean>
}) {
  const growth = (): FollowAnimation => (smoothFollow.value ? SPRING : 'instant')
  const engine = useStickToBottom({ initial: startsAtEnd && 'instant', resize: growth(), ...SPRING })
  watch(smoothFollow, () => engine.setOptions({ resize: growth() }))
  const scrollElement = engine.scrollRef

  let isFollowing = startsAtEnd
  /** What the last scroll event left: the next one is measured against it. */
  let offset = 0
  let height = 0
  let viewportHeight = 0
  let resizedAt = Number.NEGATIVE_INFINITY

  function start() {
    isFollowing = true
    takeBaseline()
    void engine.scrollToBottom()
  }

  function stop() {
    isFollowing = false
    engine.stopScroll()
  }

  function takeBaseline() {
    offset = scrollElement.value?.scrollTop ?? 0
    height = scrollElement.value?.scrollHeight ?? 0
    viewportHeight = scrollElement.value?.clientHeight ?? 0
  }

  function onScroll({ scrollTop, scrollHeight, clientHeight }: HTMLElement) {
    const movedUp = scrollTop < offset - ESCAPE_PX
    const movedDown = scrollTop > offset
    const shrank = scrollHeight < height
    offset = scrollTop
    height = scrollHeight
    // It may come before the report of the new size.
    if (clientHeight !== viewportHeight) resizedAt = performance.now()
    viewportHeight = clientHeight
    if (isSettling.value) return
    if (movedUp && performance.now() - resizedAt < RESIZE_MS) keepEnd()
    else if (movedUp && !shrank) stop()
    else if (movedDown && !isFollowing && scrollHeight - scrollTop - clientHeight <= RELOCK_PX) start()
  }

  /** A turned phone or a closing keyboard moves the offset for a while. */
  function resized() {
    resizedAt = performance.now()
    keepEnd()
  }

  /** The engine takes such a move for the reader's, one millisecond after the scroll event. */
  function keepEnd() {
    requestAnimationFrame(() => setTimeout(() => isFollowing && void engine.scrollToBottom('instant'), 1))
  }

  // Following would scroll a tall card away from the reader who has just opened it.
  useEventListener(
    scrollElement,
    'click',
    ({ target }) => (target as Element).closest('[data-stops-following] [aria-expanded="false"]') && stop(),
    { capture: true },
  )

  let touchY = 0
  const passive = { passive: true }
  useEventListener(scrollElement, 'wheel', ({ deltaY }) => deltaY < 0 && stop(), passive)
  useEventListener(
    scrollElement,
    ['touchstart', 'touchmove'],
    ({ type, touches }: TouchEvent) => {
      const y = touches[0]?.clientY ?? touchY
      if (type === 'touchmove' && y - touchY > ESCAPE_PX) stop()
      touchY = y
    },
    passive,
  )

  return {
    scrollElement,
    contentElement: engine.contentRef,
    /** True while the newest message is in view or being followed. */
    isAtBottom: engine.isAtBottom,
    isFollowing: () => isFollowing,
    start,
    stop,
    takeBaseline,
    resized,
    observeNextFrame: engine.observeNextFrame,
    onScroll,
    /** A correction of the layout is no scrolling by the reader. */
    corrected() {
      offset = scrollElement.value?.scrollTop ?? 0
      engine.corrected()
    },
  }
}
