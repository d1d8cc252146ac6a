import { type MaybeRefOrGetter, readonly, ref, toValue, watch } from 'vue'

interface CycleOptions {
  active: MaybeRefOrGetter<boolean>
  cycleMsBase: number
  speed?: MaybeRefOrGetter<number | undefined>
}

interface StepsOptions extends CycleOptions {
  steps: number
  /** The value while it is paused. */
  idleStep?: number
}

/** Progress of the cycle from 0 to 1, updated every frame. */
export function useDotMatrixCycle({ active, cycleMsBase, speed }: CycleOptions) {
  const progress = ref(0)
  runOnFrames(
    active,
    speed,
    (elapsed, pace) => {
      const period = positive(cycleMsBase / pace, 1000)
      progress.value = (((elapsed % period) + period) % period) / period
    },
    () => {
      progress.value = 0
    },
  )
  return readonly(progress)
}

/** The current step, updated only when it changes. */
export function useDotMatrixSteps({ active, cycleMsBase, steps, speed, idleStep = 0 }: StepsOptions) {
  const step = ref(idleStep)
  const count = Math.max(1, Math.floor(steps))
  runOnFrames(
    active,
    speed,
    (elapsed, pace) => {
      const stepMs = positive(cycleMsBase / pace / count, 1)
      step.value = Math.floor(Math.max(0, elapsed) / stepMs) % count
    },
    () => {
      step.value = idleStep
    },
  )
  return readonly(step)
}

function runOnFrames(
  active: MaybeRefOrGetter<boolean>,
  speed: MaybeRefOrGetter<number | undefined>,
  tick: (elapsed: number, pace: number) => void,
  rest: () => void,
) {
  watch(
    [() => toValue(active), () => positive(toValue(speed) ?? 1, 1)] as const,
    ([isActive, pace], _, onCleanup) => {
      if (!isActive) return rest()
      const start = performance.now()
      let frame = requestAnimationFrame(function next(now) {
        tick(now - start, pace)
        frame = requestAnimationFrame(next)
      })
      tick(0, pace)
      onCleanup(() => cancelAnimationFrame(frame))
    },
    { immediate: true },
  )
}

function positive(value: number, fallback: number): number {
  return Number.isFinite(value) && value > 0 ? value : fallback
}
