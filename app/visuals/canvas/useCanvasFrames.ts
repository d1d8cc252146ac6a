import { useDocumentVisibility, useElementSize, useIntersectionObserver } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, ref, watch } from 'vue'

interface CanvasFramesOptions {
  canvas: Readonly<Ref<HTMLCanvasElement | null>>
  /** The canvas fills this element. */
  frame: Readonly<Ref<HTMLElement | null>>
  rootMargin?: string
  /** Called when the size changes. */
  resize: (width: number, height: number) => void
  /** Advances the animation. Returns false when it has finished. */
  step: (seconds: number) => boolean
  draw: (context: CanvasRenderingContext2D, width: number, height: number) => void
}

/** Drives a decorative canvas, which only draws while it is visible and animating. */
export function useCanvasFrames({ canvas, frame, rootMargin, resize, step, draw }: CanvasFramesOptions) {
  const { width, height } = useElementSize(frame)
  const visibility = useDocumentVisibility()
  const isNear = ref(true)
  useIntersectionObserver(
    frame,
    (entries) => {
      isNear.value = entries.at(-1)?.isIntersecting ?? true
    },
    { rootMargin },
  )
  const canDraw = computed(() => isNear.value && visibility.value === 'visible')

  let pending: number | undefined
  let previous = 0

  function nextFrame(now: number) {
    const isMoving = step(Math.min((now - previous) / 1000, 0.05))
    previous = now
    drawOnce()
    pending = isMoving && canDraw.value ? requestAnimationFrame(nextFrame) : undefined
  }

  function drawOnce() {
    const context = canvas.value?.getContext('2d')
    if (!context) return
    context.clearRect(0, 0, width.value, height.value)
    draw(context, width.value, height.value)
  }

  function start() {
    if (!canDraw.value || pending !== undefined) return
    previous = performance.now()
    pending = requestAnimationFrame(nextFrame)
  }
  function stop() {
    if (pending !== undefined) cancelAnimationFrame(pending)
    pending = undefined
  }
  watch(canDraw, (may) => (may ? start() : stop()))
  onScopeDispose(stop)

  watch(
    [canvas, width, height],
    () => {
      if (!canvas.value || !width.value || !height.value) return
      const ratio = Math.min(devicePixelRatio || 1, 2)
      canvas.value.width = Math.max(1, Math.round(width.value * ratio))
      canvas.value.height = Math.max(1, Math.round(height.value * ratio))
      canvas.value.getContext('2d')?.scale(ratio, ratio)
      resize(width.value, height.value)
      drawOnce()
    },
    { flush: 'post' },
  )

  return { canDraw, drawOnce, start }
}
