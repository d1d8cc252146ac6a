/*
 * Decides when a scroll box follows its newest text, and leaves the scrolling itself to
 * `useStickToBottom`. Scroll, wheel and touch events feed one flag, `follows`; clearing it stops
 * the engine and setting it sends the engine to the bottom. The last scroll position is kept
 * because the scroll rule works by comparing two positions.
 */
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { type Ref, watchEffect } from 'vue'
import { useStickToBottom } from '@/conversation/transcript/follow/useStickToBottom'
import { FOLLOW_BREAK_PX, FOLLOW_SPRINGS, type FollowMode, followsAfterScroll } from './surfaceRules'

interface Options {
  box: Readonly<Ref<HTMLElement | null>>
  /** What grows inside the box. */
  column: Readonly<Ref<HTMLElement | null>>
  mode: () => FollowMode
}

const PASSIVE = { passive: true }

/** Keeps a scroll box at its newest text until the reader scrolls up. */
export function useSurfaceFollow({ box, column, mode }: Options) {
  const engine = useStickToBottom({ initial: 'instant', damping: 0.7, stiffness: 0.1 })
  let follows = true
  let place = { top: 0, range: 0 }
  let fingerY: number | undefined

  // The flag must change along with the engine: if it stayed true, the next resize of the box
  // would pull the reader down again.
  function letGo() {
    follows = false
    engine.stopScroll()
  }

  function resume() {
    follows = true
    engine.scrollToBottom()
  }

  function onScroll() {
    const { scrollTop, scrollHeight, clientHeight } = box.value!
    const now = { top: scrollTop, range: scrollHeight - clientHeight }
    const shouldFollow = followsAfterScroll(follows, place, now)
    // Stored before acting, and also when nothing changes, so that the next event is compared with
    // this one.
    place = now
    if (shouldFollow && !follows) resume()
    else if (follows && !shouldFollow) letGo()
  }

  // A finger moving down the screen pulls older text into view. Movement is measured from the
  // previous touch event: 300 to 303 lets go, 300 to 302 does not.
  function onTouch({ type, touches }: TouchEvent) {
    const y = touches[0]?.clientY
    if (type === 'touchmove' && y !== undefined && fingerY !== undefined && y - fingerY > FOLLOW_BREAK_PX)
      letGo()
    // A touchstart only sets the reference, so a new gesture isn't measured against the end of the
    // last one.
    fingerY = y
  }

  // Runs again when either element is mounted, replaced or removed, so the engine doesn't hold on
  // to an old one.
  watchEffect(() => {
    engine.scrollRef.value = box.value
    engine.contentRef.value = column.value
  })
  // Reading `mode()` inside the effect lets a change of mode apply without setting up the engine
  // anew.
  watchEffect(() => engine.setOptions({ resize: FOLLOW_SPRINGS[mode()] }))
  useEventListener(box, 'scroll', onScroll, PASSIVE)
  useEventListener(box, ['touchstart', 'touchmove'], onTouch, PASSIVE)
  // A box without anything to scroll goes on following.
  useEventListener(box, 'wheel', ({ deltaY }) => deltaY < 0 && place.top > 0 && letGo(), PASSIVE)
  // Resizing the box moves its bottom edge without the content growing, so a following box is sent
  // to the end again.
  useResizeObserver(box, () => follows && resume())

  return { isAtBottom: engine.isAtBottom, resume }
}
