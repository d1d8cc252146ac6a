import { computed, type MaybeRefOrGetter, nextTick, onScopeDispose, ref, toValue, watch } from 'vue'
import {
  keyedElements,
  layoutBox,
  lift,
  putDown,
  slideIntoSlot,
  swallowNextClick,
  translation,
} from './dragElements'
import { autoScrollSpeed, type Box, keyAt, moveKey, type Point } from './dragGeometry'

export type DragSource = 'item' | 'handle'

interface DragReorderOptions {
  /** Holds the elements, each with a `data-reorder-key`. */
  container: MaybeRefOrGetter<HTMLElement | null | undefined>
  scroller?: MaybeRefOrGetter<HTMLElement | null | undefined>
  enabled?: MaybeRefOrGetter<boolean>
  /** The order on screen. */
  keys: () => readonly string[]
  setKeys: (keys: readonly string[]) => void
  onPickup?: () => void
  onShuffle?: () => void
  /** After a drop or a cancel. */
  onCommit: (keys: readonly string[], changed: boolean) => void
  /** The drag ended because the list went away. */
  onAbort?: () => void
}

/** One press, from pointer down to its end. */
interface Gesture {
  key: string
  pointerId: number
  start: Point
  point: Point
  pickupOrder: readonly string[]
  listeners: AbortController
  /** Where the pointer holds the element; set once it is lifted. */
  grab?: Point
  isShuffling?: boolean
}

const START_THRESHOLD_PX = 6

/** Drag and drop for lists. Mouse and pen can drag anywhere on an element, touch only its handle. */
export function useDragReorder(options: DragReorderOptions) {
  const { keys, setKeys, enabled = true } = options
  const draggingKey = ref<string | null>(null)
  const isDragging = computed(() => draggingKey.value !== null)
  let gesture: Gesture | undefined
  let elements = new Map<string, HTMLElement>()
  let boxes = new Map<string, Box>()
  let scrollFrame = 0

  function onPointerDown(key: string, event: PointerEvent, source: DragSource) {
    const isScrollingFinger = event.pointerType === 'touch' && source === 'item'
    if (gesture || !toValue(enabled) || event.button !== 0 || isScrollingFinger) return
    const point = { x: event.clientX, y: event.clientY }
    const listeners = new AbortController()
    gesture = { key, pointerId: event.pointerId, start: point, point, pickupOrder: keys(), listeners }
    listen(gesture)
    if (source === 'handle') void pickUp(gesture)
  }

  function listen(current: Gesture) {
    const { signal } = current.listeners
    const onOwnPointer = (
      type: 'pointermove' | 'pointerup' | 'pointercancel',
      handle: (event: PointerEvent) => void,
    ) => addEventListener(type, (event) => event.pointerId === current.pointerId && handle(event), { signal })

    onOwnPointer('pointermove', (event) => move(current, event))
    onOwnPointer('pointerup', () => finish(current, keys()))
    onOwnPointer('pointercancel', () => finish(current, current.pickupOrder))
    addEventListener('keydown', (event) => cancelByEscape(current, event), { capture: true, signal })
    addEventListener('dragstart', (event) => event.preventDefault(), { capture: true, signal })
    toValue(options.scroller)?.addEventListener('scroll', () => followScroll(current), {
      passive: true,
      signal,
    })
  }

  function move(current: Gesture, event: PointerEvent) {
    current.point = { x: event.clientX, y: event.clientY }
    if (isDragging.value) {
      event.preventDefault()
      follow(current)
      scrollFrame ||= requestAnimationFrame(() => autoScroll(current))
      return
    }
    const travel = Math.hypot(current.point.x - current.start.x, current.point.y - current.start.y)
    if (travel >= START_THRESHOLD_PX) void pickUp(current)
  }

  async function pickUp(current: Gesture) {
    draggingKey.value = current.key
    options.onPickup?.()
    await nextTick()
    if (gesture !== current) return
    measure()
    const element = elements.get(current.key)
    const box = boxes.get(current.key)
    if (!element || !box) return finish(current, current.pickupOrder)
    current.grab = { x: current.start.x - box.left, y: current.start.y - box.top }
    lift(element, current.pointerId)
    follow(current)
  }

  function follow(current: Gesture) {
    if (!current.grab) return
    elements.get(current.key)?.style.setProperty('transform', translation(offsetFromSlot(current)))
    const order = current.isShuffling ? null : moveKey(keys(), current.key, keyAt(current.point, boxes))
    if (order) void shuffle(current, order)
  }

  function followScroll(current: Gesture) {
    if (!current.grab) return
    measure()
    follow(current)
  }

  async function shuffle(current: Gesture, order: string[]) {
    const boxesBefore = boxes
    current.isShuffling = true
    setKeys(order)
    options.onShuffle?.()
    await nextTick()
    if (gesture !== current) return
    measure()
    for (const [key, element] of elements) {
      const from = boxesBefore.get(key)
      const to = boxes.get(key)!
      if (from && key !== current.key)
        void slideIntoSlot(element, { x: from.left - to.left, y: from.top - to.top })
    }
    follow(current)
    current.isShuffling = false
  }

  function autoScroll(current: Gesture) {
    const scroller = toValue(options.scroller)
    const speed = scroller ? autoScrollSpeed(current.point.y, scroller.getBoundingClientRect()) : 0
    scroller?.scrollBy(0, speed)
    scrollFrame = speed ? requestAnimationFrame(() => autoScroll(current)) : 0
  }

  function cancelByEscape(current: Gesture, event: KeyboardEvent) {
    if (event.key !== 'Escape' || !isDragging.value) return
    event.stopPropagation()
    void finish(current, current.pickupOrder, { isStillPressed: true })
  }

  async function finish(current: Gesture, order: readonly string[], { isStillPressed = false } = {}) {
    if (!endGesture()) return
    swallowNextClick(isStillPressed)
    setKeys(order)
    await nextTick()
    measure()
    void putDown(elements.get(current.key), offsetFromSlot(current))
    options.onCommit(order, order.join('\n') !== current.pickupOrder.join('\n'))
  }

  function abort() {
    const element = gesture && elements.get(gesture.key)
    if (!endGesture()) return
    void putDown(element)
    options.onAbort?.()
  }

  /** True when the press had become a drag. */
  function endGesture(): boolean {
    const wasDragging = isDragging.value
    gesture?.listeners.abort()
    gesture = undefined
    draggingKey.value = null
    cancelAnimationFrame(scrollFrame)
    scrollFrame = 0
    return wasDragging
  }

  function measure() {
    elements = keyedElements(toValue(options.container))
    boxes = new Map([...elements].map(([key, element]) => [key, layoutBox(element)]))
  }

  function offsetFromSlot({ key, point, grab }: Gesture): Point {
    const slot = boxes.get(key)
    return slot && grab ? { x: point.x - grab.x - slot.left, y: point.y - grab.y - slot.top } : { x: 0, y: 0 }
  }

  watch(
    () => toValue(enabled),
    (isEnabled) => isEnabled || abort(),
  )
  onScopeDispose(abort)

  return { isDragging, draggingKey: computed(() => draggingKey.value), onPointerDown }
}
