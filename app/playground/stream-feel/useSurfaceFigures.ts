/*
 * Watches the rendered output of a feed and reduces it to a few figures: DOM updates per second,
 * long tasks, distance from the end, and the tail after the feed stops. Observers and a frame loop
 * collect raw times and samples, and timers turn them into figures. The watcher at the end decides
 * when the sampler and the tail check run. Samples and long tasks add up from one streaming
 * stretch to the next, since nothing here clears them.
 */
import { useIntervalFn, useMutationObserver, usePerformanceObserver, useRafFn } from '@vueuse/core'
import { type Ref, reactive, watch } from 'vue'
import { summarizeBehind } from './surfaceRules'

interface Options {
  box: Readonly<Ref<HTMLElement | null>>
  /** Holds the renderer and nothing else: the figures beside it change all the time. */
  host: Readonly<Ref<HTMLElement | null>>
  streaming: () => boolean
  endedAt: () => number | null
}

const TAIL_CHECK_MS = 120
const QUIET_MS = 350

/** Measures how one run looks to the reader. */
export function useSurfaceFigures({ box, host, streaming, endedAt }: Options) {
  const figures = reactive({
    updatesPerSecond: 0,
    longTasks: 0,
    longTaskMs: 0,
    /** How long the reveal kept drawing after the feed went quiet. */
    tailMs: null as number | null,
    behind: summarizeBehind([]),
  })
  // A plain array, not reactive, so that a sample per frame triggers no rendering.
  const samples: number[] = []
  let changeTimes: number[] = []
  let lastChangeAt = 0
  /** Excludes the page's loading from the first run. */
  let hasStarted = false

  // A mutation callback receives its records in a batch, so this counts batches of changes rather
  // than changed nodes.
  function noteChange() {
    lastChangeAt = performance.now()
    changeTimes.push(lastChangeAt)
  }

  // Also runs when nothing changes, which is what lets the figure fall back to 0 after the last
  // update.
  function countUpdates() {
    changeTimes = changeTimes.filter((time) => performance.now() - time <= 1000)
    figures.updatesPerSecond = changeTimes.length
  }

  function countLongTasks(list: PerformanceObserverEntryList) {
    if (!hasStarted) return
    for (const { duration } of list.getEntries()) {
      figures.longTasks++
      figures.longTaskMs += Math.round(duration)
    }
  }

  function sampleBehind() {
    if (!box.value) return
    const range = box.value.scrollHeight - 1 - box.value.clientHeight
    // Frames in which the content still fits the box are left out, as they would dilute the
    // percentage. With a range of 599, a scroll position of 500 gives 99, and 600 gives 0 rather
    // than −1.
    if (range > 0) samples.push(Math.max(0, range - box.value.scrollTop))
  }

  function checkTail() {
    const end = endedAt()
    // The reveal counts as finished only after 350 ms without a change. That wait isn't part of
    // the result: a feed ending at 5000 with its last change at 5430 gives 430.
    if (end === null || performance.now() - lastChangeAt < QUIET_MS) return
    tailCheck.pause()
    sampler.pause()
    // The lower bound covers a last change that came before the feed ended.
    figures.tailMs = Math.round(Math.max(0, lastChangeAt - end))
    figures.behind = summarizeBehind(samples)
  }

  useMutationObserver(host, noteChange, { childList: true, subtree: true, characterData: true })
  usePerformanceObserver({ entryTypes: ['longtask'] }, countLongTasks)
  useIntervalFn(countUpdates, 250)
  const sampler = useRafFn(sampleBehind, { immediate: false })
  const tailCheck = useIntervalFn(checkTail, TAIL_CHECK_MS, { immediate: false })

  // Comes after the sampler and the tail check are created, because `immediate` runs the callback
  // during setup and it uses both.
  watch(
    [streaming, endedAt],
    ([isStreaming, end]) => {
      figures.tailMs = null
      // The sampler isn't stopped here: it keeps sampling while the reveal drains, until
      // `checkTail` pauses it.
      if (end !== null) return tailCheck.resume()
      tailCheck.pause()
      if (!isStreaming) return
      hasStarted = true
      sampler.resume()
    },
    { immediate: true },
  )

  return figures
}
