/*
 * Plays, pauses, steps and scrubs a position kept between 0 and total(). Playback is a chain of
 * timers: a tick moves on by one and schedules the next, and pausing cancels whatever is pending.
 * Seeking and stepping pause first, so a manual move ends playback.
 */
import { computed, ref } from 'vue'
import { useTimers } from '../frame/useTimers'

interface Options {
  total: () => number
  initialIntervalMs: number
  /** The cursor moved on by one, as time would move it. */
  onStep?: () => void
  /** The cursor jumped. */
  onSeek?: () => void
  onPlayedToEnd?: () => void
}

/** Moves a cursor through a recording, one position per interval. */
export function useCursorPlayer({ total, initialIntervalMs, onStep, onSeek, onPlayedToEnd }: Options) {
  const position = ref(0)
  const intervalMs = ref(initialIntervalMs)
  const isPlaying = ref(false)
  const isAtEnd = computed(() => position.value >= total())
  const timers = useTimers()

  function pause() {
    isPlaying.value = false
    timers.cancelAll()
  }

  function seek(target: number) {
    pause()
    position.value = Math.min(Math.max(Math.round(target), 0), total())
    onSeek?.()
  }

  function advance() {
    position.value = Math.min(position.value + 1, total())
    onStep?.()
  }

  function tick() {
    if (isAtEnd.value) {
      // Pausing first lets onPlayedToEnd find playback already stopped.
      pause()
      onPlayedToEnd?.()
      return
    }
    advance()
    // The interval is read afresh at each scheduling, so a new speed applies after the pending
    // wait.
    timers.after(intervalMs.value, tick)
  }

  function toggle() {
    if (isPlaying.value) return pause()
    // A replay reports the jump to 0 through onSeek, and the tick below then moves straight on to
    // 1.
    if (isAtEnd.value) seek(0)
    isPlaying.value = true
    tick()
  }

  function step() {
    pause()
    advance()
  }

  return {
    /** Writing to it scrubs. */
    cursor: computed({ get: () => position.value, set: seek }),
    intervalMs,
    isAtEnd,
    action: computed(() => {
      if (isPlaying.value) return 'Pause'
      return isAtEnd.value ? 'Replay' : 'Play'
    }),
    toggle,
    step,
  }
}
