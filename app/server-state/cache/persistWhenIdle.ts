const waiting = new Set<string>()

const LONGEST_WAIT_MS = 2_000

/** Serialising a long list is slow, so it runs when the browser is idle, once for all changes until then. */
export function persistWhenIdle(name: string, persist: () => unknown) {
  if (waiting.has(name)) return
  waiting.add(name)
  const run = () => {
    waiting.delete(name)
    void persist()
  }
  if (typeof requestIdleCallback === 'function') requestIdleCallback(run, { timeout: LONGEST_WAIT_MS })
  else setTimeout(run, 100)
}
