import { until } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, type Ref, ref, shallowRef, watch } from 'vue'
import { getCoachMarkAnchor } from '@/foundation/overlays/coachMarkAnchors'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'
import { type JourneyLesson, type JourneyStep, stepOf } from './journeys'

interface JourneyStepsOptions {
  activeLesson: Readonly<Ref<JourneyLesson | undefined>>
  surfaces: { prepareFor: (step: JourneyStep) => Promise<void>; release: () => void }
  firstStepOf: (lesson: JourneyLesson) => number
  onFinish: (lesson: JourneyLesson) => void
}

const JOURNEY_ANCHOR_TIMEOUT_MS = 2000

/** Positions the active lesson and moves through a tour's steps. */
export function useJourneySteps({ activeLesson, surfaces, firstStepOf, onFinish }: JourneyStepsOptions) {
  /** Kept after the lesson has ended, for the closing animation. */
  const lastPlaced = shallowRef<{ lesson: JourneyLesson; index: number }>()
  const isPlaced = ref(false)
  const isMoving = ref(false)
  /** Incremented with every move, to detect outdated ones after an await. */
  let generation = 0

  async function place(lesson: JourneyLesson, index: number) {
    lastPlaced.value = { lesson, index }
    isPlaced.value = true
    isMoving.value = false
    await nextTick()
    getCoachMarkAnchor(stepOf(lesson, index).anchor)?.scrollIntoView({
      block: 'center',
      behavior: prefersReducedMotion() ? 'instant' : 'smooth',
    })
  }

  /** Skips steps whose anchor doesn't appear. */
  async function moveTo(lesson: JourneyLesson, index: number, direction: 1 | -1): Promise<void> {
    if (index < 0) return moveTo(lesson, lastPlaced.value?.index ?? 0, 1)
    const step = lesson.steps?.[index]
    if (!step) return onFinish(lesson)

    const move = ++generation
    isMoving.value = true
    await surfaces.prepareFor(step)
    if (move !== generation) return
    const anchor = await until(() => getCoachMarkAnchor(step.anchor)).toBeTruthy({
      timeout: JOURNEY_ANCHOR_TIMEOUT_MS,
    })
    if (move !== generation) return
    return anchor ? place(lesson, index) : moveTo(lesson, index + direction, direction)
  }

  function stop() {
    generation++
    isPlaced.value = false
    isMoving.value = false
    surfaces.release()
  }

  watch(
    activeLesson,
    (lesson) => {
      stop()
      if (lesson) void (lesson.steps ? moveTo(lesson, firstStepOf(lesson), 1) : place(lesson, 0))
    },
    // One lesson may close and open again within a tick.
    { flush: 'sync' },
  )
  onScopeDispose(stop)

  const placed = computed(() => (isPlaced.value ? lastPlaced.value : undefined))

  return {
    placed,
    lastPlaced,
    isMoving,
    /** 0 places the current step again. Does nothing while a move is under way. */
    moveBy(distance: -1 | 0 | 1) {
      const current = placed.value
      if (!current?.lesson.steps || isMoving.value) return
      void moveTo(current.lesson, current.index + distance, distance || 1)
    },
  }
}
