import type { Graph } from './simulation'

const IDLE_MS = 500

/** force-graph asks for 60 frames a second even if it draws none, so it is paused while nothing changes. */
export function createFrameLoop(graph: Graph, isResting: () => boolean) {
  let isRunning = true
  let idleTimer: ReturnType<typeof setTimeout> | undefined

  function drawNow() {
    isRunning = true
    graph.pauseAnimation().resumeAnimation()
  }

  /** Call it after each drawn frame. */
  function pauseWhenIdle() {
    clearTimeout(idleTimer)
    const timer = setTimeout(() => {
      // After a long task, the frame that waits already comes first.
      requestAnimationFrame(() => {
        if (!isResting() || idleTimer !== timer) return
        isRunning = false
        graph.pauseAnimation()
      })
    }, IDLE_MS)
    idleTimer = timer
  }

  /** Call it before a change that shows on the map. */
  function wake() {
    if (!isRunning) drawNow()
    pauseWhenIdle()
  }

  return { drawNow, pauseWhenIdle, wake }
}
