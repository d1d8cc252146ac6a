import { computed, ref } from 'vue'
import { useTimers } from '../frame/useTimers'
import { MARKDOWN_STRESS_DOCUMENT } from './markdownStressDocument'

const STRESS_DOCUMENT = MARKDOWN_STRESS_DOCUMENT.trimEnd()
const MISMATCH_ANCHOR = STRESS_DOCUMENT.indexOf('* ***Bold and italic combined***') + '* ***'.length
const MATH_START = STRESS_DOCUMENT.indexOf('$$Z =') + '$$Z ='.length
const MATH_END = STRESS_DOCUMENT.indexOf('\\text', MATH_START) + '\\text'.length

const ACTIONS = {
  idle: 'Stream',
  streaming: 'Pause',
  paused: 'Stream',
  'awaiting-final': 'Settle',
  complete: 'Replay',
}
type Phase = keyof typeof ACTIONS

/** Feeds a document in chunks of equal size, and holds it unsettled at its end. */
export function useChunkedDocument() {
  const text = ref(STRESS_DOCUMENT)
  const phase = ref<Phase>('idle')
  const cursor = ref(0)
  const chunkSize = ref(24)
  const intervalMs = ref(45)
  const identity = ref<'stable' | 'rolling'>('stable')
  const mounts = ref(0)
  /** The next tick, or the second half of a trigger. */
  const timers = useTimers()

  function enter(nextPhase: Phase, position = cursor.value) {
    timers.cancelAll()
    phase.value = nextPhase
    cursor.value = position
  }

  const reset = () => enter('idle', 0)
  const holdAtEnd = () => enter('awaiting-final', text.value.length)
  const complete = () => enter('complete', text.value.length)

  function advance(nextPhase: Phase) {
    const position = (phase.value === 'complete' ? 0 : cursor.value) + Math.max(1, chunkSize.value)
    if (position < text.value.length) enter(nextPhase, position)
    else holdAtEnd()
  }

  function tick() {
    advance('streaming')
    if (phase.value === 'streaming') timers.after(intervalMs.value, tick)
  }

  function start() {
    if (phase.value === 'awaiting-final') complete()
    else if (phase.value !== 'streaming') tick()
  }

  function pause() {
    if (phase.value === 'streaming') enter('paused')
  }

  function step() {
    if (phase.value !== 'awaiting-final') advance('paused')
  }

  /** Swaps the document, for a driver that wants to try a text of its own. */
  function load(document: string) {
    text.value = document
    reset()
  }

  /** The pace would take seconds to reach the anchor; a fresh renderer starts there. */
  function trigger(anchor: number, waitMs: number, end: number) {
    text.value = STRESS_DOCUMENT
    enter('streaming', anchor)
    mounts.value++
    // The wait begins once the pane has been drawn.
    timers.after(0, () => timers.after(waitMs, () => enter('paused', end)))
  }

  function triggerFirstMismatch() {
    identity.value = 'stable'
    trigger(MISMATCH_ANCHOR, 150, MISMATCH_ANCHOR + 1)
  }

  const triggerMathReset = () => trigger(MATH_START, 250, MATH_END)

  return {
    text,
    phase,
    cursor,
    chunkSize,
    intervalMs,
    identity,
    action: computed(() => ACTIONS[phase.value]),
    streamedText: computed(() => text.value.slice(0, cursor.value)),
    isFinal: computed(() => phase.value === 'idle' || phase.value === 'complete'),
    /** Remounts the streamed pane's renderer when it changes. */
    rendererKey: computed(() => `${mounts.value}:${identity.value === 'rolling' ? cursor.value : 'stable'}`),
    operations: {
      start,
      pause,
      step,
      holdAtEnd,
      complete,
      reset,
      load,
      triggerFirstMismatch,
      triggerMathReset,
    },
  }
}
