import { injectDialogRootContext } from 'reka-ui'
import { nextTick, type Ref, watch } from 'vue'
import { closingSign, isVertical } from './classifyDrawerGesture'
import { useDrawer } from './drawerContext'
import { restAfterRelease } from './restAfterRelease'
import { type SwipeSample, swipePace } from './swipeDecision'
import type { Point } from './useDrawerGesture'

/** Drags the drawer, and snaps or closes it on release. */
export function useDrawerDrag(element: Ref<HTMLElement | undefined>) {
  const drawer = useDrawer()
  const dialog = injectDialogRootContext()
  let from = 0
  let offset = 0
  let samples: SwipeSample[] = []

  const size = () =>
    isVertical(drawer.direction.value) ? element.value!.offsetHeight : element.value!.offsetWidth
  const along = ({ x, y }: Point) =>
    (isVertical(drawer.direction.value) ? y : x) * closingSign(drawer.direction.value)

  /** Snap positions in px from fully open. */
  function rests(): number[] {
    const points = drawer.snapPoints.value
    const room = isVertical(drawer.direction.value) ? innerHeight : innerWidth
    const shown = (point: number | string) =>
      typeof point === 'number' ? point * room : Number.parseFloat(point)
    return points.length ? points.map((point) => Math.max(0, size() - shown(point))) : [0]
  }

  function activeRest(): number {
    const index = drawer.snapPoints.value.indexOf(drawer.activeSnapPoint.value ?? '')
    return rests()[index] ?? Math.max(...rests())
  }

  function place(next: number) {
    offset = next
    const shift = `${next * closingSign(drawer.direction.value)}px`
    element.value?.style.setProperty(
      '--drawer-shift',
      isVertical(drawer.direction.value) ? `0 ${shift}` : shift,
    )
  }

  watch([element, drawer.activeSnapPoint], () => element.value && place(activeRest()), { flush: 'post' })

  return {
    start(at: Point) {
      from = along(at) - offset
      samples = [{ distance: offset, time: at.time }]
      element.value?.setAttribute('data-dragging', '')
    },

    move(to: Point) {
      const target = along(to) - from
      samples = [...samples, { distance: target, time: to.time }].slice(-8)
      // Rubber-band effect beyond fully open.
      place(target >= 0 ? target : -8 * Math.log1p(-target / 8))
      drawer.onDrag(Math.min(1, Math.max(0, target / size())))
    },

    async end(time: number) {
      element.value?.removeAttribute('data-dragging')
      const rest = restAfterRelease({
        offset,
        velocity: swipePace(samples, time),
        size: size(),
        rests: rests(),
        closeThreshold: drawer.closeThreshold.value,
        canClose: drawer.isDismissible.value,
      })
      drawer.onRelease(rest !== 'closed')
      if (rest === 'closed') {
        dialog.onOpenChange(false)
        await nextTick()
        // The parent may keep it open.
        if (dialog.open.value) place(activeRest())
        return
      }
      place(rest)
      const points = drawer.snapPoints.value
      if (points.length) drawer.activeSnapPoint.value = points[rests().indexOf(rest)] ?? null
    },
  }
}
