import { setImmediate } from 'node:timers/promises'

const LONGEST_TASK_MS = 10
let lastBreath = 0

/** Lets other requests run while a long conversation is being exported. */
export async function yieldToEventLoop() {
  if (performance.now() - lastBreath < LONGEST_TASK_MS) return
  await setImmediate()
  lastBreath = performance.now()
}
