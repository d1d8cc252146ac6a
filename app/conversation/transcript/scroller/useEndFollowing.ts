import { useEventListener } from '@vueuse/core'
import { type Ref, ref, watch } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import type { FollowAnimation } from '../follow/followAnimation'
import { useStickToBottom } from '../follow/useStickToBottom'

const SPRING = { damping: 0.7, stiffness: 0.1, mass: 1.25 }
const RELOCK_PX = 70
const ESCAPE_PX = 2
const RESIZE_MS = 400

export type EndFollowing = ReturnType<typeof useEndFollowing>

/** Follows the newest message until the user scrolls up, and again after returning to the end. */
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
  /** The direction in which the user scrolled last. */
  const isMovingDown = ref(false)
  /** State after the last scroll event. */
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
    // The scroll event of the last step may still come.
    if (isFollowing) takeBaseline()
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
    // The scroll event may come before the resize event.
    if (clientHeight !== viewportHeight) resizedAt = performance.now()
    viewportHeight = clientHeight
    if (isSettling.value) return
    const distance = scrollHeight - scrollTop - clientHeight
    // At the end, the offset also gets smaller when the text does, or when the page bounces.
    if (movedDown ? !isFollowing : movedUp && distance > ESCAPE_PX) isMovingDown.value = movedDown
    if (movedUp && performance.now() - resizedAt < RESIZE_MS) keepEnd()
    else if (movedUp && !shrank) stop()
    else if (movedDown && !isFollowing && distance <= RELOCK_PX) start()
  }

  /** Rotating a phone or closing the keyboard also changes the offset. */
  function resized() {
    resizedAt = performance.now()
    keepEnd()
  }

  /** Otherwise the follow engine treats this as user scrolling, 1 ms after the event. */
  function keepEnd() {
    requestAnimationFrame(() => setTimeout(() => isFollowing && void engine.scrollToBottom('instant'), 1))
  }

  // Stops following when a card is expanded, since it would scroll out of view.
  useEventListener(
    scrollElement,
    'click',
    ({ target }) => (target as Element).closest('[aria-expanded="false"]:not([aria-haspopup])') && stop(),
    { capture: true },
  )

  // So would the code block whose menu changes the height of all of them.
  watch(usePreference('codeBlockWrap'), stop)

  // So would selected text.
  let isPaused = false
  useEventListener(document, 'selectionchange', () => {
    const { isCollapsed, anchorNode } = document.getSelection()!
    const isSelected = !isCollapsed && scrollElement.value?.contains(anchorNode)
    if (isSelected && isFollowing) {
      isPaused = true
      stop()
    } else if (!isSelected && isPaused) {
      isPaused = false
      if (engine.isNearBottom.value) start()
    }
  })

  let touchY = 0
  const passive = { passive: true }
  useEventListener(scrollElement, 'wheel', ({ deltaY }) => deltaY < 0 && stop(), passive)
  // In Firefox, the next step of following would undo the key's scroll before its event.
  useEventListener(
    scrollElement,
    'keydown',
    ({ key, shiftKey, altKey }) =>
      !altKey && (key === 'ArrowUp' || key === 'PageUp' || (key === ' ' && shiftKey)) && stop(),
    passive,
  )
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
    isAtBottom: engine.isAtBottom,
    isMovingDown,
    isFollowing: () => isFollowing,
    start,
    stop,
    takeBaseline,
    resized,
    observeNextFrame: engine.observeNextFrame,
    onScroll,
    /** Call after a programmatic correction, which isn't user scrolling. */
    corrected() {
      offset = scrollElement.value?.scrollTop ?? 0
      engine.corrected()
    },
  }
}
