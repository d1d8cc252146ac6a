export interface OlderPagesState {
  /** True if the oldest loaded message is near and there are older ones. */
  isWanted: boolean
  isFetching: boolean
  messageCount: number
}

const COOL_DOWN_MS = 150
const UNANSWERED_MS = 1000
const FIRST_PAUSE_MS = 1000
const LONGEST_PAUSE_MS = 30_000

/** Requests one page at a time. After a failure, retries on scroll or with a growing delay. */
export function createOlderPageRequests(ask: () => void) {
  let state: OlderPagesState = { isWanted: false, isFetching: false, messageCount: 0 }
  let phase: 'ready' | 'asked' | 'cooling' | 'pausing' = 'ready'
  let countBefore = 0
  let failures = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function enter(next: typeof phase, ms?: number, then?: () => void) {
    phase = next
    clearTimeout(timer)
    if (then) timer = setTimeout(then, ms)
  }

  function becomeReady() {
    enter('ready')
    askIfWanted()
  }

  function askIfWanted() {
    if (phase !== 'ready' || !state.isWanted || state.isFetching) return
    countBefore = state.messageCount
    // Time limit, in case a request doesn't start a fetch.
    enter('asked', UNANSWERED_MS, pause)
    ask()
  }

  function pause() {
    const ms = Math.min(FIRST_PAUSE_MS * 2 ** failures, LONGEST_PAUSE_MS)
    failures++
    enter('pausing', ms, becomeReady)
  }

  function finish() {
    if (state.messageCount === countBefore) return pause()
    failures = 0
    becomeReady()
  }

  return {
    update(next: OlderPagesState) {
      const wasFetching = state.isFetching
      if (next.isFetching && !wasFetching) {
        countBefore = state.messageCount
        enter('asked')
      }
      state = next
      if (wasFetching && !next.isFetching) enter('cooling', COOL_DOWN_MS, finish)
      askIfWanted()
    },
    scrolled() {
      if (phase === 'pausing') becomeReady()
    },
    stop: () => clearTimeout(timer),
  }
}
