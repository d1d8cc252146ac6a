/*
 * Runs a small state machine for a simulated compaction: idle, compacting, then either succeeded
 * and settled, or failed and back to idle. Phase changes go through one function that drops
 * pending timers first, so a manual step cannot be overtaken by an older scheduled one.
 */
import { computed, ref } from 'vue'
import { useTimers } from '../../frame/useTimers'

export type LivePhase = 'compacting' | 'succeeded' | 'failed'
type Phase = LivePhase | 'idle' | 'settled'

const COMPLETED = 'compaction_finished · completed'
const LAST_EVENTS: Record<Phase, string> = {
  idle: '—',
  compacting: 'compaction_started',
  succeeded: COMPLETED,
  settled: COMPLETED,
  failed: 'compaction_finished · failed',
}
const SUCCESS_MS = 2000
const FAILURE_MS = 2600
const CYCLE_MS = 2400

/** Simulates the two realtime events. Every transition cancels the pending one. */
export function useCompactionPhase() {
  const phase = ref<Phase>('idle')
  const timers = useTimers()

  function enter(next: Phase, then?: () => void, ms = 0) {
    timers.cancelAll()
    phase.value = next
    if (then) timers.after(ms, then)
  }

  const reset = () => enter('idle')

  // Ignored outside compacting, as is `fail`. In a cycle it runs after 2400 ms, and the phase
  // settles 2000 ms later, 4400 ms after the start.
  function succeed() {
    if (phase.value === 'compacting') enter('succeeded', () => enter('settled'), SUCCESS_MS)
  }

  function fail() {
    if (phase.value === 'compacting') enter('failed', reset, FAILURE_MS)
  }

  return {
    phase,
    livePhase: computed(() => (phase.value === 'idle' || phase.value === 'settled' ? null : phase.value)),
    showsMarks: computed(() => phase.value === 'succeeded' || phase.value === 'settled'),
    lastEvent: computed(() => LAST_EVENTS[phase.value]),
    // Schedules nothing, so the phase stays at compacting until another call moves it.
    start: () => enter('compacting'),
    cycle: () => enter('compacting', succeed, CYCLE_MS),
    succeed,
    fail,
    reset,
  }
}
