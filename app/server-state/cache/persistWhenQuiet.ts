const waiting = new Set<string>()

const LONGEST_WAIT_MS = 2_000

/** Storing a long list takes a while: it waits until nobody is busy, once for all changes until then. */
export function persistWhenQuiet(name: string, persist: () => unknown) {
  if (waiting.has(name)) return
  waiting.add(name)
  const run = () => {
    waiting.delete(name)
    void persist()
  }
  if (typeof requestIdleCallback === 'function') requestIdleCallback(run, { timeout: LONGEST_WAIT_MS })
  else setTimeout(run, 100)
}
