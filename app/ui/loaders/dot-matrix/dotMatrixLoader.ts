import { useCurrentElement, useElementVisibility } from '@vueuse/core'
import {
  type ComponentObjectPropsOptions,
  computed,
  defineComponent,
  type ExtractPropTypes,
  h,
  type PropType,
} from 'vue'
import DotMatrixBase, { type DotMatrixCellLook } from './DotMatrixBase.vue'
import type { DotMatrixCell, DotMatrixPattern, DotMatrixSide } from './dotMatrixGrid'
import { dotMatrixProps, plainFill } from './dotMatrixProps'
import { useDotMatrixCycle, useDotMatrixSteps } from './useDotMatrixClock'
import { useDotMatrixMotion } from './useDotMatrixMotion'

interface DotMatrixMoment {
  /** False for the still picture. */
  moving: boolean
  /** The current step, or the cycle's progress from 0 to 1. 0 at rest. */
  now: number
}

interface Clock {
  /** At speed 1. */
  cycleMs: number
  /** Undefined: the clock runs continuously from 0 to 1. */
  steps?: number
  idleStep?: number
  /** For long-running loaders: pre-renders the steps if the dots are plain and round. */
  filmed?: boolean
}

interface DotMatrixDesign<Extra extends ComponentObjectPropsOptions> {
  matrix?: DotMatrixSide
  /** 5 px on the large grid and 3 px on the small one unless said otherwise. */
  dotSize?: number
  speed: number
  /** Undefined: animated by CSS. */
  clock?: Clock
  /** A 5 × 5 figure without its corners. */
  round?: boolean
  /** Additional props. */
  props?: Extra
  look: (
    cell: DotMatrixCell,
    moment: DotMatrixMoment,
    props: Readonly<ExtractPropTypes<Extra>>,
  ) => DotMatrixCellLook | number
}

/** Creates a loader component from a function that returns the look of each dot. */
// biome-ignore lint/complexity/noBannedTypes: no properties beyond the common ones
export function dotMatrixLoader<Extra extends ComponentObjectPropsOptions = {}>(
  design: DotMatrixDesign<Extra>,
) {
  const { matrix = 5, clock } = design
  return defineComponent({
    props: {
      ...dotMatrixProps,
      size: { type: Number, default: matrix === 5 ? 36 : 24 },
      dotSize: { type: Number, default: design.dotSize ?? matrix },
      speed: { type: Number, default: design.speed },
      pattern: { type: String as PropType<DotMatrixPattern>, default: 'full' },
      animated: { type: Boolean, default: true },
      ...(design.props as Extra),
    },
    setup(allProps) {
      const extra = allProps as unknown as Readonly<ExtractPropTypes<Extra>>
      const props = allProps as unknown as Readonly<ExtractPropTypes<typeof dotMatrixProps>>
      const { reducedMotion, phase, onMouseEnter, onMouseLeave } = useDotMatrixMotion(props)
      const isSeen = useElementVisibility(useCurrentElement<HTMLElement>(), { initialValue: true })
      const isRunning = () => isSeen.value && phase.value !== 'idle'
      const film = computed(() => {
        const isPlain = plainFill(props) && props.dotShape === 'circle' && !props.dotClass
        if (!clock?.filmed || !clock.steps || !isPlain || !isRunning()) return undefined
        return { steps: clock.steps, cycleMs: clock.cycleMs / (props.speed > 0 ? props.speed : 1) }
      })
      const now =
        clock &&
        startClock(
          clock,
          () => isRunning() && !film.value,
          () => props.speed,
        )

      function animationResolver(cell: DotMatrixCell, step = now?.value ?? 0): DotMatrixCellLook {
        if (design.round && cell.manhattanDistance === 4) return { class: 'dmx-inactive' }
        const moving = !cell.reducedMotion && cell.phase !== 'idle'
        const look = design.look(cell, { moving, now: step }, extra)
        return typeof look === 'number' ? { style: { opacity: look } } : look
      }

      return () =>
        h(DotMatrixBase, {
          ...Object.fromEntries(PASSED_ON.map((name) => [name, props[name]])),
          class: { 'dmx-unseen': !isSeen.value },
          matrix,
          phase: phase.value,
          reducedMotion: reducedMotion.value,
          animationResolver,
          film: film.value,
          onMouseenter: onMouseEnter,
          onMouseleave: onMouseLeave,
        })
    },
  })
}

const PASSED_ON = Object.keys(dotMatrixProps) as (keyof typeof dotMatrixProps)[]

function startClock({ cycleMs, steps, idleStep }: Clock, active: () => boolean, speed: () => number) {
  return steps
    ? useDotMatrixSteps({ active, cycleMsBase: cycleMs, speed, steps, idleStep })
    : useDotMatrixCycle({ active, cycleMsBase: cycleMs, speed })
}
