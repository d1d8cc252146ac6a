import { onScopeDispose } from 'vue'

/** Timers that are cancelled together, at the latest when the page is left. */
export function useTimers() {
  const pending: ReturnType<typeof setTimeout>[] = []

  function cancelAll() {
    for (const timer of pending.splice(0)) clearTimeout(timer)
  }
  onScopeDispose(cancelAll)

  return { after: (ms: number, run: () => void) => void pending.push(setTimeout(run, ms)), cancelAll }
}
