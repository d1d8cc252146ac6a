/*
 * Replays a text as timed deltas: the text is split into tokens, the tokens are laid out on a
 * schedule, and a frame loop pushes those that are due through a coalescer into `fedText`.
 * `toggle` moves between idle, streaming, paused and complete, and the loop runs only while
 * streaming. The position in the schedule, the time origin and the coalescer are shared by all the
 * inner functions, so a restart has to go through `reset`, which renews them together.
 */
import {
  buildTransportSchedule,
  createDeltaCoalescer,
  splitIntoTokens,
  summarizeTokens,
  TRANSPORT_DEFAULTS,
} from '@api/fixtures/streamTransport'
import { computed, onScopeDispose, reactive, ref, watch } from 'vue'

const ACTIONS = { idle: 'Stream', streaming: 'Pause', paused: 'Resume', complete: 'Replay' }

export type StreamFeed = ReturnType<typeof useStreamFeed>

/** Feeds a text in real time, the way the transport would deliver it. */
export function useStreamFeed(text: () => string) {
  // The fixed seed is part of the reactive settings, so changing it restarts the feed like any
  // other setting.
  const transport = reactive({ ...TRANSPORT_DEFAULTS, seed: 7 })
  const tokens = computed(() => splitIntoTokens(text()))
  const schedule = computed(() => buildTransportSchedule(tokens.value, transport, transport.seed))

  const phase = ref<keyof typeof ACTIONS>('idle')
  const fedText = ref('')
  const elapsedMs = ref(0)
  /** When the feed went quiet; null while it runs. */
  const endedAt = ref<number | null>(null)
  /** Counts the resets. */
  const run = ref(0)

  let coalescer = newCoalescer()
  let nextTask = 0
  let zeroAt = 0
  let frame = 0

  function newCoalescer() {
    // The interval is read once, at creation, so a new `coalesceMs` takes effect only through a
    // new coalescer.
    return createDeltaCoalescer(transport.coalesceMs, (piece) => {
      fedText.value += piece
    })
  }

  function tick() {
    elapsedMs.value = performance.now() - zeroAt
    const tasks = schedule.value
    // Relies on tasks sorted by time. A late frame catches up by pushing all overdue tasks at
    // once, so a slow page delays text but doesn't lose any.
    while (nextTask < tasks.length && tasks[nextTask]!.atMs <= elapsedMs.value) {
      for (const token of tasks[nextTask]!.tokens) coalescer.push(token)
      nextTask++
    }
    if (nextTask < tasks.length) frame = requestAnimationFrame(tick)
    else stop('complete')
  }

  function stop(nextPhase: 'paused' | 'complete') {
    cancelAnimationFrame(frame)
    // Releases what the coalescer still holds, so that a pause shows everything fed so far and a
    // finished run ends with the full text.
    coalescer.flush()
    phase.value = nextPhase
    endedAt.value = performance.now()
  }

  function toggle() {
    if (phase.value === 'streaming') return stop('paused')
    if (phase.value === 'complete') reset()
    // Moves the origin forward by the length of the pause. Paused at 1000 ms and resumed a minute
    // later, the clock goes on from 1000 and no task becomes due in a rush.
    zeroAt = performance.now() - elapsedMs.value
    endedAt.value = null
    phase.value = 'streaming'
    tick()
  }

  function dispose() {
    cancelAnimationFrame(frame)
    coalescer.dispose()
  }

  function reset() {
    // The old frame and coalescer go first, since both write into the state that is cleared below.
    dispose()
    coalescer = newCoalescer()
    nextTask = 0
    elapsedMs.value = 0
    fedText.value = ''
    endedAt.value = null
    phase.value = 'idle'
    run.value++
  }

  // A reactive object as a source is watched deeply, so a change to a single transport setting is
  // enough.
  watch([text, transport], reset)
  onScopeDispose(dispose)

  return {
    transport,
    phase,
    fedText,
    endedAt,
    run,
    action: computed(() => ACTIONS[phase.value]),
    total: computed(() => text().length),
    tokenStats: computed(() => summarizeTokens(tokens.value)),
    runLengthMs: computed(() => schedule.value.at(-1)?.atMs ?? 0),
    observedRate: computed(() =>
      elapsedMs.value > 250 ? Math.round((fedText.value.length * 1000) / elapsedMs.value) : 0,
    ),
    toggle,
    reset,
  }
}
