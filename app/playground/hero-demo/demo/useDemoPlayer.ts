/*
 * Drives a scenario and exposes its rows, typing names, draft and progress as refs. `replay`
 * creates a generator, and `advance` resumes it after each pause, while the generator writes to
 * the refs through the stage. One timer links the steps, so clearing it halts the run.
 */
import { computed, onScopeDispose, readonly, ref, shallowRef } from 'vue'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'
import { createDemoRows } from './demoRows'
import { type DemoStage, performScenario } from './performScenario'
import type { DemoRow, DemoScenario } from './scenario'

interface DemoPlayerOptions {
  /** Read once, when a run begins. */
  scenario: () => DemoScenario
  /** Read at each of the visitor's turns. */
  ghostType: () => boolean
}

/** Plays a scenario like a live conversation, one run at a time. */
export function useDemoPlayer({ scenario, ghostType }: DemoPlayerOptions) {
  const rows = shallowRef<DemoRow[]>([])
  const typing = shallowRef<string[]>([])
  const draft = ref('')
  const finished = ref(false)
  const run = ref(0)
  const hasStarted = computed(() => run.value > 0)
  const lastSettledAnswerKey = computed(
    () => rows.value.findLast((row) => row.kind === 'assistant' && !row.streaming)?.key ?? null,
  )
  let timer: ReturnType<typeof setTimeout> | undefined

  const stage: DemoStage = {
    put(row) {
      // A replaced row moves to the end. It keeps its place because `performScenario` completes
      // each row before it adds the next.
      rows.value = [...rows.value.filter(({ key }) => key !== row.key), row]
    },
    setTyping(names) {
      typing.value = names
    },
    setDraft(text) {
      draft.value = text
    },
    ghostType,
  }

  const stop = () => clearTimeout(timer)

  function reset() {
    // Comes first, or the old run's pending step would write into the cleared refs.
    stop()
    // Raised before any row is built, so that the new keys differ from the last run's. It never
    // returns to 0, so `start` works only once.
    run.value++
    rows.value = []
    typing.value = []
    draft.value = ''
    finished.value = false
  }

  function advance(steps: ReturnType<typeof performScenario>) {
    const step = steps.next()
    if (step.done) finished.value = true
    else timer = setTimeout(() => advance(steps), step.value)
  }

  function paintFinalState() {
    reset()
    rows.value = createDemoRows(scenario(), run.value).finalState()
    finished.value = true
  }

  function replay() {
    if (prefersReducedMotion()) return paintFinalState()
    reset()
    advance(performScenario(scenario(), run.value, stage))
  }

  function start() {
    if (!hasStarted.value) replay()
  }

  onScopeDispose(stop)
  return {
    rows,
    typing,
    draft,
    finished,
    hasStarted,
    run: readonly(run),
    lastSettledAnswerKey,
    start,
    replay,
    paintFinalState,
    stop,
  }
}
