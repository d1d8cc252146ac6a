import { useEventListener } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import { isOnScrollBar } from '../../internal/isOnScrollBar'
import {
  classifyDrawerGesture,
  type DrawerDirection,
  type GestureDecision,
  isVertical,
  type ScrollRange,
} from './classifyDrawerGesture'

export interface Point {
  x: number
  y: number
  time: number
}

export interface DrawerGestureDetail extends GestureDecision {
  direction: DrawerDirection
}

export interface DrawerGestureOptions {
  element: Ref<HTMLElement | undefined>
  direction: Readonly<Ref<DrawerDirection>>
  isDismissible: Readonly<Ref<boolean>>
  canDrag: () => boolean
  drag: { start(at: Point): void; move(to: Point): void; end(time: number): void }
}

type Phase = 'idle' | 'pending' | 'scroll' | 'drag'

const OPENING_GRACE_MS = 500
const KEEPS_ITS_GESTURES = [
  'input',
  'textarea',
  'select',
  'canvas',
  'video',
  'audio',
  '[role="slider"]',
  '[contenteditable]:not([contenteditable="false"])',
  '[draggable="true"]',
  '[data-drawer-gesture-ignore]',
].join()

/**
 * Decides once per gesture whether it scrolls the content or drags the drawer. For gestures in
 * `data-drawer-no-drag` regions, the decision is dispatched as a `drawer-gesture` event.
 */
export function useDrawerGesture({ element, direction, isDismissible, canDrag, drag }: DrawerGestureOptions) {
  let phase: Phase = 'idle'
  let pointerId = -1
  let start: Point = { x: 0, y: 0, time: 0 }
  let current: Point = start
  let scrollers: HTMLElement[] = []
  let isObserved = false
  let openedAt = 0

  watch(element, () => {
    reset()
    openedAt = performance.now()
  })

  function reset(time = performance.now()) {
    if (phase === 'drag') drag.end(time)
    phase = 'idle'
    pointerId = -1
    scrollers = []
  }

  function press(event: PointerEvent) {
    const drawer = element.value
    reset(event.timeStamp)
    // A second finger ends the drag that the first began.
    if (!drawer || !event.isPrimary || (event.pointerType === 'mouse' && event.button !== 0)) return
    const target = event.target
    if (!(target instanceof Element) || target.closest(KEEPS_ITS_GESTURES)) return
    if (overflows(target) && isOnScrollBar(event)) return
    const region = target.closest('[data-drawer-no-drag]')
    isObserved = !!region && drawer.contains(region)
    if (!isObserved && !canDrag()) return
    pointerId = event.pointerId
    start = current = pointOf(event, event.timeStamp)
    scrollers = scrollersBetween(target, drawer, isVertical(direction.value))
    phase = 'pending'
  }

  function decide() {
    const drawer = element.value!
    const ranges = scrollers.map((scroller) => scrollRange(scroller, isVertical(direction.value)))
    const scrolling = ranges.filter(({ min, max }) => max > min)
    const natural = classifyDrawerGesture(
      direction.value,
      current.x - start.x,
      current.y - start.y,
      scrolling,
    )
    if (!natural) return
    const decision = natural.mode === 'drag' ? overruled(natural) : natural
    phase = decision.mode
    if (isObserved) {
      const detail: DrawerGestureDetail = { ...decision, direction: direction.value }
      drawer.dispatchEvent(new CustomEvent('drawer-gesture', { bubbles: true, detail }))
    }
    if (phase !== 'drag') return
    // Tracks the pointer outside the drawer, and prevents a click on the element below it.
    if (drawer.isConnected) drawer.setPointerCapture(pointerId)
    drag.start(current)
  }

  function overruled(decision: GestureDecision): GestureDecision {
    if (isObserved && !isDismissible.value) return { mode: 'scroll', reason: 'not-dismissible' }
    if (performance.now() - openedAt < OPENING_GRACE_MS) return { mode: 'scroll', reason: 'open-grace' }
    if (getSelection()?.toString()) return { mode: 'scroll', reason: 'selection' }
    return decision
  }

  function move(event: PointerEvent) {
    if (event.pointerId !== pointerId) return
    current = pointOf(event, event.timeStamp)
    if (phase === 'pending') decide()
    else if (phase === 'drag') drag.move(current)
  }

  /** The browser starts scrolling unless the first `touchmove` is cancelled. */
  function holdScrolling(event: TouchEvent) {
    const [touch] = event.touches
    if (phase === 'pending' && touch && event.touches.length === 1) {
      current = pointOf(touch, event.timeStamp)
      decide()
    }
    if (phase === 'drag' && event.cancelable) event.preventDefault()
  }

  function release(event: PointerEvent) {
    if (event.pointerId === pointerId) reset(event.timeStamp)
  }

  useEventListener(element, 'pointerdown', press, { capture: true })
  useEventListener(element, 'pointermove', move, { capture: true })
  useEventListener(element, ['pointerup', 'pointercancel'], release, { capture: true })
  useEventListener(element, 'touchmove', holdScrolling, { capture: true, passive: false })
}

function pointOf({ clientX, clientY }: PointerEvent | Touch, time: number): Point {
  return { x: clientX, y: clientY, time }
}

function overflows({ scrollHeight, scrollWidth, clientHeight, clientWidth }: Element): boolean {
  return scrollHeight > clientHeight || scrollWidth > clientWidth
}

function scrollersBetween(target: Element, drawer: HTMLElement, vertical: boolean): HTMLElement[] {
  const found: HTMLElement[] = []
  for (let node: Element | null = target; node; node = node === drawer ? null : node.parentElement) {
    if (!(node instanceof HTMLElement)) continue
    const style = getComputedStyle(node)
    if (/auto|scroll|overlay/.test(vertical ? style.overflowY : style.overflowX)) found.push(node)
  }
  return found
}

function scrollRange(element: HTMLElement, vertical: boolean): ScrollRange {
  if (vertical)
    return { position: element.scrollTop, min: 0, max: element.scrollHeight - element.clientHeight }
  const range = element.scrollWidth - element.clientWidth
  const isRightToLeft = getComputedStyle(element).direction === 'rtl'
  return { position: element.scrollLeft, min: isRightToLeft ? -range : 0, max: isRightToLeft ? 0 : range }
}
