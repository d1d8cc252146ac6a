import { type MaybeRefOrGetter, onScopeDispose, type Ref, toValue, watch } from 'vue'
import { type SwipeSample, swipeEndsOpen } from './internal/swipeDecision'

export interface DrawerSwipeOptions {
  panel: Ref<HTMLElement | null | undefined>
  backdrop?: Ref<HTMLElement | null | undefined>
  enabled: MaybeRefOrGetter<boolean>
  isOpen: Readonly<Ref<boolean>>
  /** Called once at the end of a drag, when the state changes. */
  setOpen: (open: boolean) => void
  /** Called when a drag begins. */
  onDrag?: () => void
  side?: 'start' | 'end'
  /** A drag may begin anywhere while the panel is closed. */
  canOpen?: boolean
}

export const DRAWER_SWIPE_IGNORE_SELECTOR =
  'input, textarea, [contenteditable="true"], [role="slider"], [data-sonner-toaster], [data-drawer-swipe-ignore]'

const SLOP = 8

interface Gesture {
  phase: 'pending' | 'dragging'
  x: number
  y: number
  target: HTMLElement
  wasOpen: boolean
  progress: number
  /** +1 when a move to the right opens. */
  sign: number
  samples: SwipeSample[]
}

/** Opens and closes a side panel by swiping. The panel's CSS animates the rest after release. */
export function useDrawerSwipe({
  panel,
  backdrop,
  enabled,
  isOpen,
  setOpen,
  onDrag,
  side = 'start',
  canOpen = false,
}: DrawerSwipeOptions) {
  let gesture: Gesture | null = null
  let width = 320

  function onTouchStart(event: TouchEvent) {
    // Or an `SVGElement`, which can do the same here.
    const target = event.target as HTMLElement | null
    const touch = event.touches[0]
    const element = panel.value
    if (!toValue(enabled) || event.touches.length !== 1 || !touch || !element) return
    // Of a touch whose end was never reported.
    onTouchCancel()
    if ((window.visualViewport?.scale ?? 1) > 1.01) return
    if (!target?.closest || target.closest(DRAWER_SWIPE_IGNORE_SELECTOR)) return
    if (isOtherDialogOpen(element) || isSelecting(target)) return
    const wasOpen = isOpen.value
    const isInside = element.contains(target) || backdrop?.value?.contains(target)
    if (wasOpen ? !isInside : !canOpen) return

    const isRtl = document.documentElement.dir === 'rtl'
    gesture = {
      phase: 'pending',
      x: touch.clientX,
      y: touch.clientY,
      target,
      wasOpen,
      progress: wasOpen ? 1 : 0,
      sign: isRtl === (side === 'start') ? -1 : 1,
      samples: [],
    }
    // Once removed from the page, an element still gets the events of its touch, but the window doesn't.
    target.addEventListener('touchmove', onTouchMove, { passive: false })
    target.addEventListener('touchend', onTouchEnd, { passive: false })
    target.addEventListener('touchcancel', onTouchCancel)
    document.addEventListener('selectionchange', onSelectionChange)
  }

  function onTouchMove(event: TouchEvent) {
    const touch = event.touches[0]
    if (!gesture || !touch) return
    if (event.touches.length > 1) return onTouchCancel()
    const dx = touch.clientX - gesture.x
    const dy = touch.clientY - gesture.y
    if (gesture.phase === 'pending') {
      if (Math.abs(dx) < SLOP && Math.abs(dy) < SLOP) return
      const isTowardClosed = !gesture.wasOpen && dx * gesture.sign <= 0
      if (Math.abs(dy) > Math.abs(dx) || isTowardClosed) return end()
      if (scrollsSideways(gesture.target) || isSelecting(gesture.target)) return end()
      gesture.phase = 'dragging'
      onDrag?.()
      width = panel.value?.offsetWidth || width
      setStyle('transition', 'none')
    }
    // The browser refuses it while a list is still scrolling.
    if (event.cancelable) event.preventDefault()
    const distance = dx * gesture.sign
    gesture.progress = Math.min(Math.max((gesture.wasOpen ? 1 : 0) + distance / width, 0), 1)
    gesture.samples = [...gesture.samples, { distance, time: event.timeStamp }].slice(-8)
    show(gesture)
  }

  /** A closed panel is translated out by its own width. */
  function show({ progress, sign }: Gesture) {
    if (panel.value) panel.value.style.transform = `translateX(${sign * progress * 100}%)`
    if (!backdrop?.value) return
    backdrop.value.style.opacity = String(progress)
    backdrop.value.style.visibility = progress > 0 ? 'visible' : 'hidden'
  }

  function onTouchEnd(event: TouchEvent) {
    if (gesture?.phase !== 'dragging') return end()
    if (event.cancelable) event.preventDefault()
    settle(swipeEndsOpen(gesture.samples, event.timeStamp, gesture.progress))
  }

  function onTouchCancel() {
    if (gesture?.phase === 'dragging') settle(gesture.wasOpen)
    else end()
  }

  function onSelectionChange() {
    if (gesture && isSelecting(gesture.target)) onTouchCancel()
  }

  function settle(open: boolean) {
    // A tap just before may have closed the panel during the drag.
    if (open !== isOpen.value && isOpen.value === gesture?.wasOpen) setOpen(open)
    end()
    requestAnimationFrame(() => requestAnimationFrame(clearStyles))
  }

  function end() {
    gesture?.target.removeEventListener('touchmove', onTouchMove)
    gesture?.target.removeEventListener('touchend', onTouchEnd)
    gesture?.target.removeEventListener('touchcancel', onTouchCancel)
    gesture = null
    document.removeEventListener('selectionchange', onSelectionChange)
  }

  function setStyle(name: 'transition' | 'transform' | 'opacity' | 'visibility', value: string) {
    for (const element of [panel.value, backdrop?.value]) if (element) element.style[name] = value
  }

  function clearStyles() {
    if (gesture?.phase === 'dragging') return
    for (const name of ['transition', 'transform', 'opacity', 'visibility'] as const) setStyle(name, '')
  }

  /** The user is selecting text on the same side. */
  function isSelecting(element: Element) {
    const selection = document.getSelection()
    if (!selection || selection.isCollapsed || selection.rangeCount === 0) return false
    if (backdrop?.value?.contains(element)) return false
    return !!panel.value?.contains(element) === !!panel.value?.contains(selection.anchorNode)
  }

  window.addEventListener('touchstart', onTouchStart, { passive: true })
  watch(
    () => toValue(enabled),
    (isEnabled) => {
      if (isEnabled) return
      end()
      clearStyles()
    },
  )
  onScopeDispose(() => {
    end()
    window.removeEventListener('touchstart', onTouchStart)
  })
}

/** Dialogs, confirmations and menus. */
const OPENED = ':is([role$="dialog"], [role="menu"])[data-state="open"]:not([data-coach-popover])'
const isOtherDialogOpen = (panel: HTMLElement) =>
  [...document.querySelectorAll(OPENED)].some((dialog) => dialog !== panel)

function scrollsSideways(target: Element) {
  for (
    let element: Element | null = target;
    element && element !== document.body;
    element = element.parentElement
  ) {
    const { overflowX } = getComputedStyle(element)
    if (element.scrollWidth > element.clientWidth + 1 && (overflowX === 'auto' || overflowX === 'scroll'))
      return true
  }
  return false
}
